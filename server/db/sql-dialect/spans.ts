/**
 * What no rewriting may look into: text, quoted names and comments. One that is never closed runs to the end of
 * the statement.
 */
const SPAN = /'[^']*(?:''[^']*)*(?:'|$)|"[^"]*(?:"|$)|--[^\n]*\n?|\/\*[\s\S]*?(?:\*\/|$)/.source;

/** An expression that finds `code` outside spans. It matches the spans as well, with its groups empty. */
export const inCode = (code: string, flags = 'g'): RegExp => new RegExp(`${SPAN}|${code}`, flags);

/** Rewrites the code of a statement, stretch by stretch, and keeps the spans between. */
export function rewriteCode(sql: string, rewrite: (code: string) => string): string {
  const parts = sql.split(new RegExp(`(${SPAN})`));
  return parts.map((part, at) => (at % 2 === 0 ? rewrite(part) : part)).join('');
}

/** The index of the parenthesis that closes the one at `openIdx`; -1 when the text ends first. */
export function matchingParen(sql: string, openIdx: number): number {
  for (const { mark, depth, at } of marks(sql, openIdx)) if (mark === ')' && depth === 0) return at;
  return -1;
}

/** The pieces of a list, as they are written. */
export function splitTopLevelCommas(frag: string): string[] {
  const commas = [...marks(frag, 0)].filter(({ mark, depth }) => mark === ',' && depth === 0);
  const ends = [...commas.map(({ at }) => at), frag.length];
  return ends.map((end, index) => frag.slice(index === 0 ? 0 : ends[index - 1]! + 1, end));
}

/** Whether the list in the parentheses that open at `openIdx` has more than one item. */
export function callHasTopLevelComma(sql: string, openIdx: number): boolean {
  for (const { mark, depth } of marks(sql, openIdx)) {
    if (depth === 0) return false;
    if (mark === ',' && depth === 1) return true;
  }
  return false;
}

/** Parentheses and commas in code, each with the depth that it leaves behind. */
function* marks(sql: string, from: number) {
  const expression = inCode('([(),])');
  expression.lastIndex = from;
  let depth = 0;
  for (let found = expression.exec(sql); found; found = expression.exec(sql)) {
    const mark = found[1];
    if (!mark) continue;
    if (mark === '(') depth += 1;
    if (mark === ')') depth -= 1;
    yield { mark, depth, at: found.index };
  }
}
