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

/** Runs a script for the whole page, once for each protocol, however often that is opened. All that it declares is there
 *  for the other code then, constants and classes too, which `eval` would keep to itself. As with every script of a page,
 *  the rest goes on when it fails. */
export function runPageScript(key: string, code: string): Promise<void> {
  const known = scriptsOfPage.get(key);
  if (known) return known;
  const script = document.createElement('script');
  script.id = `protocolVendor-${key}`;
  script.src = URL.createObjectURL(new Blob([code], { type: 'text/javascript' }));
  const run = new Promise<void>((resolve) => {
    script.onload = script.onerror = () => resolve();
  }).then(() => URL.revokeObjectURL(script.src));
  scriptsOfPage.set(key, run);
  document.head.append(script);
  return run;
}

const scriptsOfPage = new Map<string, Promise<void>>();
