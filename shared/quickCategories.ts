/** A category whose products the scanning till shows as buttons; weighable ones also sell by the kilogram. */
export type QuickCategory = { name: string; weighable: boolean };
