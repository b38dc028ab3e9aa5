import { type Table, table } from './table';

export const eInvoiceTables: Table[] = [
  // Its own counter, so that deleting a document never makes its number be issued again.
  table(
    'jofotara_counter',
    `
    id INTEGER PRIMARY KEY CHECK (id = 1)
    last_number INTEGER NOT NULL
    `,
  ),
];
