import { storedText } from '../../i18n/texts';

/**
 * The name or the note of a sold line. The system words them itself where a meal plan is sold; products are called as
 * the shop typed them.
 */
export const lineText = (text: string | null | undefined): string =>
  text?.startsWith('اشتراك ') ? storedText(text) : (text ?? '');
