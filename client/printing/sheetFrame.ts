/**
 * A document of its own that nobody sees, for measuring and printing. This page reads it and has it printed; the
 * document itself runs no script.
 */
export function sheetFrame(html: string, size: string): HTMLIFrameElement {
  const frame = document.createElement('iframe');
  frame.setAttribute('sandbox', 'allow-same-origin allow-modals');
  frame.style.cssText = `position: fixed; left: -10000px; border: 0; ${size}`;
  frame.srcdoc = html;
  return frame;
}
