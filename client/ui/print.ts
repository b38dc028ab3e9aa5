/** Prints the page that is open: its heading and content without the controls marked `data-print-hide`. */
export function printPage(title: string): void {
  const before = document.title;
  const page = document.documentElement;
  document.title = title; // the browser offers it as the name of the PDF
  page.classList.add('printing-report');

  const restore = () => {
    page.classList.remove('printing-report');
    document.title = before;
    removeEventListener('afterprint', restore);
  };
  addEventListener('afterprint', restore);
  window.print();
  setTimeout(restore, 1000); // some hosts never say that they are done
}
