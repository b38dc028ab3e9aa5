import { groupedBy } from '../../../shared/groupedBy';
import type { LineOption, OrderLine } from '../../../shared/orders/lines';
import { type DepartmentPrinters, printersOf } from './departments';

/** The lines of one department; its name as the lines have it. */
export type DepartmentLines = { category: string; items: OrderLine[] };
/** All that one printer prints of an order. */
export type PrinterGroup = { device: string; sections: DepartmentLines[] };

/** Who gets what, in the order in which the order first needs each printer. Lines without a printer are left out. */
export function groupLinesByPrinter(lines: OrderLine[], printers: DepartmentPrinters): PrinterGroup[] {
  const groups = new Map<string, PrinterGroup>();
  for (const section of groupLinesByCategory(lines, printers)) {
    for (const device of printersOf(section.category, printers)) {
      if (!groups.has(device)) groups.set(device, { device, sections: [] });
      groups.get(device)!.sections.push(section);
    }
  }
  return [...groups.values()];
}

export function groupLinesByCategory(lines: OrderLine[], printers: DepartmentPrinters): DepartmentLines[] {
  const printed = splitLinkedLines(lines).filter(line => printersOf(line.category, printers).length > 0);
  return [...groupedBy(printed, line => line.category ?? '')].map(([category, items]) => ({
    category,
    items,
  }));
}

/** Several departments cook a combo: the burger is a line for the grill, its drink one for the bar. */
export function splitLinkedLines(lines: OrderLine[]): OrderLine[] {
  return lines.flatMap((line): OrderLine | OrderLine[] => {
    const options = line.modifiers ?? [];
    const parts = options.filter(isProduct);
    if (parts.length === 0) return line;
    const combo: LineOption = { group_name: '', option_name: line.name };
    const modifiers = [combo, ...options.filter(option => !isProduct(option))];
    const { variant, manualPrice, basePrice, ...shared } = line;
    return parts.map(part => ({
      ...shared,
      name: part.product_name || part.option_name,
      category: part.product_category,
      modifiers,
    }));
  });
}

const isProduct = ({ product_id, product_category }: LineOption) => Boolean(product_id && product_category);
