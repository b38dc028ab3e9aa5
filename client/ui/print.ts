/** Prints the page that is open: its heading and content without the controls marked `data-print-hide`. */
export async function printPage(title: string): Promise<void> {
  const before = document.title;
  const page = document.documentElement;
  document.title = title; // the browser offers it as the name of the PDF
  page.classList.add('printing-report');
  await printWindow();
  page.classList.remove('printing-report');
  document.title = before;
}

/** Opens the browser's print dialog; ends when the browser has what it prints. */
export function printWindow(): Promise<void> {
  return new Promise(resolve => {
    addEventListener('afterprint', () => resolve(), { once: true });
    window.print();
    setTimeout(resolve, 1000); // some hosts never say that they are done
  });
}
