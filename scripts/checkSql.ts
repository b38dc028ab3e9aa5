// The statements that the tests made the shop issue, tried on PostgreSQL. `npm test` runs it after the tests.
import { refusedByPostgres } from '../test/sql/postgres';
import { recordedStatements } from '../test/sql/record';

const issued = recordedStatements();
if (issued.length === 0) {
  console.error('No statements are recorded. Run the tests first.');
  process.exit(1);
}

const refused = await refusedByPostgres(issued.map(({ sql }) => sql));
for (const { sql, line } of issued) {
  if (refused.has(sql)) console.error(`${line}\n  ${refused.get(sql)}\n    ${sql.trim()}\n`);
}
console.log(`${issued.length} statements tried on PostgreSQL, ${refused.size} refused`);
process.exit(refused.size === 0 ? 0 : 1);
