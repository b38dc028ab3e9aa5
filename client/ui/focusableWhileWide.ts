/**
 * The `ref` of a box whose table may be too wide for it: only then it scrolls sideways and is a stop for the
 * keyboard.
 */
export function focusableWhileWide(box: HTMLElement | null): (() => void) | undefined {
  if (!box) return undefined;
  const observer = new ResizeObserver(() => {
    const isWide = box.scrollWidth > box.clientWidth + 1;
    box.toggleAttribute('data-wide', isWide);
    if (isWide) box.tabIndex = 0;
    else box.removeAttribute('tabindex');
  });
  for (const part of [box, ...box.children]) observer.observe(part);
  return () => observer.disconnect();
}
