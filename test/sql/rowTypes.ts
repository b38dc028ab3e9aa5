import Database from 'better-sqlite3';
import { findAncestor, getTokenAtPosition, isCallExpression } from 'typescript/ast';
import { API, SymbolFlags } from 'typescript/sync';
import { tables } from '../../server/db/schema';
import { createTableSql } from '../../server/db/schema/table';
import type { Issued } from './record';

/** What is wrong with each query whose row type has a column that it does not select. The compiler cannot read SQL. */
export function unselectedColumns(issued: Issued[]): Map<string, string> {
  const shop = new Database(':memory:');
  for (const table of tables) shop.exec(createTableSql(table));
  const compiler = new API();
  const { program, checker } = compiler.createSnapshot({ openProjects: ['tsconfig.json'] }).getProjects()[0]!;

  function selectedBy(sql: string): string[] | undefined {
    try {
      return Array.from(shop.prepare(sql).columns(), ({ name }) => name);
    } catch {
      // It returns no rows, or reads what only the hosted database has.
    }
  }

  /** The columns that `Row` has in the `db.all<Row>(…)` at this place, without the optional ones. */
  function promisedAt(place: string): string[] {
    const [path, line, column] = place.split(':');
    const file = program.getSourceFile(path!)!;
    const position = file.getPositionOfLineAndCharacter(Number(line) - 1, Number(column) - 1);
    const row = findAncestor(getTokenAtPosition(file, position), isCallExpression)?.typeArguments?.[0];
    const properties = row ? checker.getPropertiesOfType(checker.getTypeFromTypeNode(row)) : [];
    return properties.filter(({ flags }) => !(flags & SymbolFlags.Optional)).map(({ name }) => name);
  }

  const wrong = new Map<string, string>();
  for (const { sql, line } of issued) {
    const selected = selectedBy(sql);
    const missing = selected ? promisedAt(line).filter(name => !selected.includes(name)) : [];
    if (missing.length > 0)
      wrong.set(sql, `the type of its rows has columns that it does not select: ${missing.join(', ')}`);
  }
  compiler.close();
  return wrong;
}
