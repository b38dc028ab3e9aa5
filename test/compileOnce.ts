import vm, { type RunningCodeOptions, Script } from 'node:vm';

const process = globalThis as { compiledModules?: Map<string, Script> };
const { runInThisContext } = vm;

/** Each shop of a test loads the server anew. A process compiles a module only the first time. */
export function compileOnce(): void {
  if (process.compiledModules) return;
  const compiled = new Map<string, Script>();
  process.compiledModules = compiled;
  vm.runInThisContext = (code: string, options?: RunningCodeOptions | string) => {
    if (typeof options !== 'object' || !options.filename) return runInThisContext(code, options);
    const script = compiled.get(options.filename) ?? new Script(code, options);
    compiled.set(options.filename, script);
    return script.runInThisContext();
  };
}
