// The statements that the tests made the shop issue: whether PostgreSQL understands them, and whether they select what
// the types of their rows have. `npm test` runs it after the tests.
import { refusedByPostgres } from '../test/sql/postgres';
import { recordedStatements } from '../test/sql/record';
import { unselectedColumns } from '../test/sql/rowTypes';

const issued = recordedStatements();
if (issued.length === 0) {
  console.error('No statements are recorded. Run the tests first.');
  process.exit(1);
}

const wrong = new Map([
  ...unselectedColumns(issued),
  ...(await refusedByPostgres(issued.map(({ sql }) => sql))),
]);
for (const { sql, line } of issued) {
  if (wrong.has(sql)) console.error(`${line}\n  ${wrong.get(sql)}\n    ${sql.trim()}\n`);
}
console.log(
  `${issued.length} statements tried on PostgreSQL and compared with their types, ${wrong.size} wrong`,
);
process.exit(wrong.size === 0 ? 0 : 1);
