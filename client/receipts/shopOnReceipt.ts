import type { BusinessSettingsRequest } from '../../shared/businessSettings';

/** What a receipt reads of the shop's settings. */
export type ReceiptSettings = Pick<
  BusinessSettingsRequest,
  | 'business_name'
  | 'branch_label'
  | 'business_address'
  | 'business_phone'
  | 'jofotara_seller_tin'
  | 'jofotara_enabled'
  | 'logo_data_url'
  | 'receipt_footer_text'
  | 'receipt_footer_image'
  | 'receipt_logo_size'
  | 'receipt_text_size'
  | 'receipt_font'
  | 'receipt_show_notes'
  | 'tax_name'
  | 'service_charge_name'
>;

/** The shop's part of a receipt: who sells, and how its receipts look. Every receipt is made of this and the sale. */
export function shopOnReceipt(settings: ReceiptSettings) {
  return {
    businessName: settings.business_name ?? '',
    branchName: settings.branch_label ?? '',
    businessAddress: settings.business_address ?? '',
    businessPhone: settings.business_phone ?? '',
    sellerTin: settings.jofotara_seller_tin ?? '',
    businessLogo: settings.logo_data_url ?? '',
    footerText: settings.receipt_footer_text ?? '',
    // The code of the tax invoice stands there instead.
    footerImage: settings.jofotara_enabled ? '' : (settings.receipt_footer_image ?? ''),
    taxName: settings.tax_name || 'Tax',
    serviceChargeName: settings.service_charge_name?.trim() ?? '',
    /** Whether the receipt also shows the notes and free options, which are meant for the kitchen. */
    showNotes: Boolean(settings.receipt_show_notes),
    logoSize: normalizeLogoSize(settings.receipt_logo_size),
    textSize: normalizeTextSize(settings.receipt_text_size),
    font: normalizeReceiptFont(settings.receipt_font),
  };
}

export const normalizeLogoSize = (size: unknown): 'small' | 'medium' | 'large' =>
  size === 'small' || size === 'large' ? size : 'medium';
export const normalizeTextSize = (size: unknown): 'small' | 'normal' | 'large' =>
  size === 'small' || size === 'large' ? size : 'normal';
export const normalizeReceiptFont = (font: unknown): 'mono' | 'sans' => (font === 'sans' ? font : 'mono');
