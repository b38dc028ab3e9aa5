import type { Dish } from '../../shared/kitchen';
import { isFired } from '../../shared/orders/courses';
import { type PaperLine, sameKdsLine } from '../../shared/orders/kitchenLines';
import { quantityLess, quantityOf } from '../../shared/orders/sentLines';
import { dishOf } from './dishes';

/** A dish that stands on one of the kitchen's cards or tickets. */
type Plate = { sheet: object; dish: Dish & { round_id?: string } };
/** As much of a line as one sheet held. */
type Taken<Of extends Plate, Line> = Of & { line: Line; quantity: number };

/** Takes lines off the sheets, never more than their quantities. */
export function takeOffPlates<Of extends Plate, Line extends PaperLine>(
  plates: Of[],
  lines: Line[],
): Taken<Of, Line>[] {
  const taken: Taken<Of, Line>[] = [];
  // A held course is on no sheet; a dish of the same name that is on one is somebody's starter.
  for (const line of lines.filter(isFired)) {
    const same = plates.filter(({ dish }) => dish.quantity > 0 && sameKdsLine(dish, line));
    let left = quantityOf(line);
    for (const plate of same.toSorted((a, b) => likeness(b.dish, line) - likeness(a.dish, line))) {
      if (left <= 0) break;
      const { dish } = plate;
      const quantity = Math.min(left, dish.quantity);
      left = quantityLess(left, quantity);
      dish.quantity = quantityLess(dish.quantity, quantity);
      taken.push({ ...plate, line, quantity });
    }
  }
  return taken;
}

/** What an order has less of than before. With another note it is another dish; more of one makes up for none. */
export function dishesLost<Line extends PaperLine>(before: Line[], now: PaperLine[]): Line[] {
  const plates = before.filter(isFired).map(line => {
    const { round_id } = line;
    return { sheet: line, dish: { ...dishOf(line), round_id } };
  });
  for (const line of now) {
    const { note } = dishOf(line);
    takeOffPlates(
      plates.filter(({ dish }) => dish.note === note),
      [line],
    );
  }
  return plates
    .filter(({ dish }) => dish.quantity > 0)
    .map(({ sheet, dish: { quantity } }) => ({ ...sheet, quantity }));
}

/** Of several plates of one dish, the one with the line's own note and round is meant, on whichever sheet it is. */
const likeness = (dish: Plate['dish'], line: PaperLine): number =>
  2 * Number(dish.note === dishOf(line).note) + Number(dish.round_id === line.round_id);
