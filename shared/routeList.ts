export type RouteList = (method: string, path: string) => boolean;

/**
 * A line is a method (`*`: any) and paths under `/api`. `:id` is one segment; a `*` at the end takes the path and
 * all below it. A line that begins with `-` takes its routes out, whatever the others say.
 */
export function routeList(text: string): RouteList {
  const lines = text
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean);
  const taken = lines.filter(line => !line.startsWith('-')).map(matcherOf);
  const left = lines.filter(line => line.startsWith('-')).map(line => matcherOf(line.slice(1).trim()));
  return (method, path) => {
    // Express answers HEAD with the route of GET.
    const asked = `${method === 'HEAD' ? 'GET' : method} ${path}`;
    return taken.some(route => route.test(asked)) && !left.some(route => route.test(asked));
  };
}

function matcherOf(line: string): RegExp {
  const [method, ...paths] = line.split(/\s+/);
  const patterns = paths.map(path => path.replace(/:\w+/g, '[^/]+').replace(/\/?\*$/, '(?:/.*)?'));
  return new RegExp(`^${method === '*' ? '\\w+' : method} (?:${patterns.join('|')})$`);
}
