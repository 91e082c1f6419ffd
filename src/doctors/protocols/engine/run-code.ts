/** What a piece of code hands out. */
export interface CodeExports {
  default?: unknown;
}

/** The only place where code runs that came as text. It takes that of installed care protocols, which the service's
 *  developers write, and nothing that links, messages or people bring. */
const evaluate = (names: string[], code: string) => new Function(...names, code) as (...values: unknown[]) => unknown;

/** A bundle begins with "require=" and answers its modules by number. Other code is one module. */
export function runCode(code: string): CodeExports[] {
  if (!code.startsWith('require=')) {
    const exports: CodeExports = {};
    evaluate(['exports'], code)(exports);
    return [exports];
  }
  const load = evaluate([], `var ${code}\nreturn require`)() as (index: number) => CodeExports | undefined;
  const modules: CodeExports[] = [];
  for (;;) {
    const next = moduleAt(load, modules.length + 1);
    if (!next) return modules;
    modules.push(next);
  }
}

/** Some bundles throw after their last module. */
function moduleAt(load: (index: number) => CodeExports | undefined, index: number): CodeExports | undefined {
  try {
    return load(index);
  } catch (error) {
    if (index === 1) throw error;
    return undefined;
  }
}

/** The value of an expression that may use these names. */
export const runExpression = (expression: string, names: object): unknown =>
  evaluate(Object.keys(names), `return (${expression}\n)`)(...Object.values(names));

const scriptsOfPage = new Set<string>();

/** A script for the whole page runs once, however often its protocol is opened. As with every script of a page, the rest
 *  goes on when it fails. */
export function runPageScript(key: string, code: string): void {
  if (scriptsOfPage.has(key)) return;
  scriptsOfPage.add(key);
  // biome-ignore lint/security/noGlobalEval: called by another name it declares its names for the whole page, as scripts do
  const run = eval;
  try {
    run(code);
  } catch (error) {
    reportError(error);
  }
}
