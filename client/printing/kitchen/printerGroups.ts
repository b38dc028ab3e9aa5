import { groupedBy } from '../../../shared/groupedBy';
import type { PaperLine } from '../../../shared/orders/kitchenLines';
import type { LineOption } from '../../../shared/orders/lines';
import { type DepartmentPrinters, printersOf } from './departments';

/** The lines of one department; its name as the lines have it. */
type DepartmentLines = { category: string; items: PaperLine[] };
/** All that one printer prints of an order. */
export type PrinterGroup = { device: string; sections: DepartmentLines[] };

/** Who gets what, in the order in which the order first needs each printer. Lines without a printer are left out. */
export function groupLinesByPrinter(lines: PaperLine[], printers: DepartmentPrinters): PrinterGroup[] {
  const cooked = lines.flatMap(line => [line, ...splitLinkedLines(line)]);
  const devices = new Set(cooked.flatMap(({ category }) => printersOf(category, printers)));
  return [...devices].map(device => {
    const isFor = ({ category }: PaperLine) => printersOf(category, printers).includes(device);
    // A burger with a cola beside it goes to the grill whole, and only its cola to the bar.
    const items = lines.flatMap(line => (isFor(line) ? line : splitLinkedLines(line).filter(isFor)));
    return { device, sections: groupLinesByCategory(items) };
  });
}

const groupLinesByCategory = (lines: PaperLine[]): DepartmentLines[] =>
  [...groupedBy(lines, line => line.category ?? '')].map(([category, items]) => ({ category, items }));

/** Several departments cook a combo: the burger is a line for the grill, its drink one for the bar. */
function splitLinkedLines(line: PaperLine): PaperLine[] {
  const options = line.modifiers ?? [];
  const parts = options.filter(isProduct);
  if (parts.length === 0) return [line];
  const combo: LineOption = { group_name: '', option_name: line.name };
  const modifiers = [combo, ...options.filter(option => !isProduct(option))];
  const { variant, manualPrice, basePrice, ...shared } = line;
  return parts.map(part => ({
    ...shared,
    name: part.product_name || part.option_name,
    category: part.product_category,
    modifiers,
  }));
}

const isProduct = ({ product_id, product_category }: LineOption) => Boolean(product_id && product_category);
