import slipCss from '../../ui/css/paper/slip.css?inline';
import { amount, slipDateTime } from '../figures';
import { type Html, html, rollDocument, type Value } from '../html';

/** What stands above every slip; the title comes translated. */
export type SlipHead = { title: string; businessName?: string | null; branchName?: string };

/** A slip reads from right to left in either language of the till. */
export function reportSlipHtml({ title, businessName, branchName }: SlipHead, body: Value[]): string {
  const page = html`<body class="tp-slip">
<div class="sl-title">${title}</div>
${businessName && html`<div class="sl-shop">${businessName}</div>`}
${branchName && html`<div class="sl-shop">${branchName}</div>`}
${body}
<div class="sl-foot"><bdi dir="ltr">${slipDateTime(new Date())}</bdi></div>
</body>`;
  return rollDocument(slipCss, page, { lang: 'ar', dir: 'rtl' });
}

/** strong: a total. warn: needs attention, underlined. sub: belongs to the row above, and is counted there. */
type Mark = 'strong' | 'warn' | 'sub';
type Marks = Partial<Record<Mark, boolean>>;

/** A number is an amount and stands in the column of amounts; a text stands at the end of the line. */
export function slipRow(label: string, value: string | number, marks: Marks = {}): Html {
  const names = Object.entries(marks).map(([mark, on]) => (on ? ` sl-${mark}` : ''));
  const cell =
    typeof value === 'number'
      ? html`<span class="sl-fig">${amount(value)}</span>`
      : html`<span>${value}</span>`;
  return html`<div class="sl-row${names.join('')}"><bdi>${label}</bdi>${cell}</div>`;
}

export const slipSection = (title: string, ...rows: Value[]): Html =>
  html`<div class="sl-head">${title}</div>${rows}`;

export function slipTable(headings: string[], rows: Value[][]): Html {
  return html`<table class="sl-table">
<tr>${headings.map(heading => html`<th>${heading}</th>`)}</tr>
${rows.map(cells => html`<tr>${cells.map(cell => html`<td>${cell}</td>`)}</tr>`)}
</table>`;
}
