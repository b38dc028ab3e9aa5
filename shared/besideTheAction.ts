const BESIDE_THE_ACTION = /^(cart|cashier|expected|within)_|^by_|_by(_id|_name)?$|^sort_order$/;

/**
 * What may change between a press and its repeat: who stands at the till and with which cart, what their page showed or wants to be warned
 * of, and the place of a new record behind all that are listed, for by then it is listed itself.
 */
export const isBesideTheAction = (field: string): boolean => BESIDE_THE_ACTION.test(field);
