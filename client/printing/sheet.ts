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

export const PX_PER_MM = 96 / 25.4;

/** One page as long as the sheet: a roll is cut where the paper ends, not every 297 mm. */
export function rollPage(sheet: HTMLElement): HTMLStyleElement {
  const { width, height } = sheet.getBoundingClientRect();

  const style = sheet.ownerDocument.createElement('style');
  // A millimetre more, so that no rounding of the printer's spills onto a second page.
  style.textContent = `@page { size: ${Math.round(width / PX_PER_MM)}mm ${Math.ceil(height / PX_PER_MM) + 1}mm; margin: 0; }`;
  return style;
}
