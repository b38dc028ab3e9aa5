/** A map that makes its rows when they are first asked for, and keeps them in that order. */
class Tally<Row> extends Map<string, Row> {
  readonly #make: (key: string) => Row;

  constructor(make: (key: string) => Row) {
    super();
    this.#make = make;
  }

  of(key: string): Row {
    let row = this.get(key);
    if (row === undefined) {
      row = this.#make(key);
      this.set(key, row);
    }
    return row;
  }

  /** Rows of the same figure stay in the order in which they were met. */
  highestFirst(figure: (row: Row) => number): Row[] {
    return [...this.values()].sort((a, b) => figure(b) - figure(a));
  }

  inKeyOrder(): Row[] {
    return [...this.keys()].sort().map(key => this.get(key)!);
  }
}

export const tally = <Row>(make: (key: string) => Row): Tally<Row> => new Tally(make);
export type { Tally };
