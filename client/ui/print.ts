import { useLayoutEffect } from 'react';

/**
 * As long as a report is open it prints as one: whole, without the controls marked `data-print-hide`. No event says
 * reliably when a printer has read a page, so the layout does not wait for one.
 */
export function useReportPaper(): void {
  useLayoutEffect(() => {
    const { classList } = document.documentElement;
    classList.add('printing-report');
    return () => classList.remove('printing-report');
  }, []);
}

/** Prints the page that is open. */
export function printPage(title: string): void {
  const before = document.title;
  document.title = title; // the browser offers it as the name of the PDF
  function restore() {
    if (document.title === title) document.title = before;
  }
  addEventListener('afterprint', restore, { once: true });
  window.print();
}

/** Opens the browser's print dialog; ends when the browser has what it prints. */
export function printWindow(): Promise<void> {
  return new Promise(resolve => {
    addEventListener('afterprint', () => resolve(), { once: true });
    window.print();
    setTimeout(resolve, 1000); // some hosts never say that they are done
  });
}
