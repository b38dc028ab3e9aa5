/** These fields of a record and no others, in their order. */
export const pick = <Item extends object, const Name extends keyof Item>(item: Item, ...names: Name[]) =>
  Object.fromEntries(names.map(name => [name, item[name]])) as Pick<Item, Name>;
