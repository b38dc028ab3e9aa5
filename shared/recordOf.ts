/** An object that has a value for each of these names, in their order. */
export const recordOf = <const Name extends string, Value>(
  names: readonly Name[],
  valueFor: (name: Name) => Value,
) => Object.fromEntries(names.map(name => [name, valueFor(name)])) as Record<Name, Value>;
