/** The `ref` of a box that scrolls sideways on narrow screens: only then is it a stop for the keyboard. */
export function focusableWhileWide(box: HTMLElement | null): (() => void) | undefined {
  if (!box) return undefined;
  const observer = new ResizeObserver(() => {
    if (box.scrollWidth > box.clientWidth + 1) box.tabIndex = 0;
    else box.removeAttribute('tabindex');
  });
  for (const part of [box, ...box.children]) observer.observe(part);
  return () => observer.disconnect();
}
