import { groupedBy } from '../../shared/groupedBy';

/** The names that several of the items have, such as a shirt in all its sizes. Only their barcodes tell these apart. */
export const sharedNames = (items: { name: string }[]): Set<string> =>
  new Set([...groupedBy(items, ({ name }) => name)].flatMap(([name, same]) => (same.length > 1 ? name : [])));
