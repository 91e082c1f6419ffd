/** Exports of a module whose code was received as a string. */
export interface CodeExports {
  default?: unknown;
}

/** Compiles a string to a function. For security, pass only the code of installed protocols. */
const evaluate = (names: string[], code: string) => new Function(...names, code) as (...values: unknown[]) => unknown;

/** Runs code and returns the exports of its modules. A bundle, which begins with "require=", can have several modules.
 *  Other code is a single module. */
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

function moduleAt(load: (index: number) => CodeExports | undefined, index: number): CodeExports | undefined {
  try {
    return load(index);
  } catch (error) {
    // The modules are numbered from 1, and they are loaded one after the other until there is none left. Some bundles
    // throw an error at that point, so an error counts as the end. But every bundle has a module 1, so an error there
    // is a real one.
    if (index === 1) throw error;
    return undefined;
  }
}

/** Returns the value of an expression. The expression can use the fields of `names` as variables. */
export const runExpression = (expression: string, names: object): unknown =>
  evaluate(Object.keys(names), `return (${expression}\n)`)(...Object.values(names));

/** Runs a protocol's script once for the whole page. */
export function runPageScript(key: string, code: string): Promise<void> {
  const known = scriptsOfPage.get(key);
  if (known) return known;
  // In a script element, the script's constants and classes are visible to other code.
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
