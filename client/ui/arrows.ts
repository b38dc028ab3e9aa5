/** How many places an arrow key goes on where `columns` stand side by side; nothing for another key. */
export function placesOf(key: string, columns = 1): number | undefined {
  const forward = document.dir === 'rtl' ? -1 : 1;
  return { ArrowRight: forward, ArrowLeft: -forward, ArrowDown: columns, ArrowUp: -columns }[key];
}
