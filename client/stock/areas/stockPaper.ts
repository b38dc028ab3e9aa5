import { printHtmlDocument } from '../../printing/printHtmlDocument';
import { slipDateTime } from '../../receipts/figures';
import { Html, html } from '../../receipts/html';

const STYLE = `
@page { size: A4; margin: 12mm; }
body { margin: 0; font: 12px Tahoma, Arial, sans-serif; color: #111; }
h1 { margin: 0 0 4px; font-size: 18px; }
h2 { margin: 14px 0 6px; font-size: 14px; break-after: avoid; }
.meta { margin: 0; color: #666; }
table { width: 100%; border-collapse: collapse; }
th, td { padding: 5px 6px; border: 1px solid #999; text-align: right; }
th { background: #eee; print-color-adjust: exact; }
tr { break-inside: avoid; }
.middle { text-align: center; }`;

export type PaperColumn<Row> = {
  header: string;
  cell: (row: Row, position: number) => Html | string | number;
  width?: number;
  centred?: boolean;
};

export function paperTable<Row>(heading: Html, columns: PaperColumn<Row>[], rows: Row[]): Html {
  const look = ({ centred }: PaperColumn<Row>) => centred && html` class="middle"`;
  const headers = columns.map(
    column =>
      html`<th${look(column)}${column.width ? html` style="width: ${column.width}px"` : ''}>${column.header}</th>`,
  );
  const lines = rows.map(
    (row, at) =>
      html`<tr>${columns.map(column => html`<td${look(column)}>${column.cell(row, at)}</td>`)}</tr>`,
  );
  return html`<h2>${heading}</h2><table><thead><tr>${headers}</tr></thead><tbody>${lines}</tbody></table>`;
}

/** A minus sign would otherwise stand behind its number. */
export const paperFigure = (text: string): Html => html`<bdi dir="ltr">${text}</bdi>`;

type Paper = { title: string; locationName: string; afterTime?: Html; body: Html[] };

/** An A4 list to carry along the shelves. */
function stockPaper({ title, locationName, afterTime, body }: Paper): string {
  return html`<!doctype html>
<html lang="ar" dir="rtl">
<head><meta charset="utf-8"><title>${title}</title><style>${new Html(STYLE)}</style></head>
<body>
<h1>${title}${locationName && html` — <bdi>${locationName}</bdi>`}</h1>
<p class="meta">${paperFigure(slipDateTime(new Date()))}${afterTime}</p>
${body}
</body>
</html>`.html;
}

export const printStockPaper = (paper: Paper) =>
  printHtmlDocument(stockPaper(paper), { pageWidth: '210mm', pageHeight: '297mm' });
