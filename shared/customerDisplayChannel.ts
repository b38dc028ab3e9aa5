/**
 * Windows of one browser pass the till's cart on here, each time as a `CustomerDisplaySnapshot`. A message with `hello`
 * asks for the last one.
 */
export const CUSTOMER_DISPLAY_CHANNEL = 'tavlin-customer-display';
