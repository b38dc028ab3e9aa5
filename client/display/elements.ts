/** A part of `customer-display.html`. */
export const part = (id: string): HTMLElement => document.getElementById(id)!;

/** Texts always come in as text: nothing from the settings or the cart can add to the page. */
export function element(tag: string, className: string, ...content: (Node | string)[]): HTMLElement {
  const made = Object.assign(document.createElement(tag), { className });
  made.append(...content);
  return made;
}
