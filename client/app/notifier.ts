import { notify } from './telling/notices';
import { confirm, prompt } from './telling/questions';

const service = { notify, confirm, prompt };

/** How every screen reports an outcome and asks a question; the same functions for the whole page. */
export const notifier = () => service;
