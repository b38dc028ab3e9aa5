/** What our SQL, written once in SQLite's words, needs to run on PostgreSQL. Nothing here knows a connection. */
export { BOOLEAN_COLUMNS } from '../schema/flags';
export { toPgPlaceholders, translateToPg } from './translate';
export * from './values';
