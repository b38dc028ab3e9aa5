import { notify } from './notices/notices';
import { confirm, prompt } from './notices/questions';

const service = { notify, confirm, prompt };

/** How every screen reports an outcome and asks a question; the same functions for the whole page. */
export const notifier = () => service;
