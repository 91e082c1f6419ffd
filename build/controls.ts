import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { type Plugin, parseAst } from 'vite';

const PACKAGE = '@ionic/vue';
const source = fileURLToPath(import.meta.resolve(PACKAGE));
/** module with everything in the package except the controls */
const BASE = `${source}?base`;
const moduleOf = (control: string) => `${source}?control=${control}`;

const IMPORT = /import \{([^}]+)\} from '@ionic\/vue';/g;

/** Finds the files that a control would load only when it is shown. The patient may be offline by then, so these files
 *  are loaded together with the control. */
const AWAITED = /await import\(("\.\/[\w-]+\.js")\)/g;
/** Finds the imports that `ion-app` makes at each start. They would delay the first screen. */
const OF_START = /import\(("\.\/[\w-]+\.js")\)\.then\(\(?\w+=>[^)]*\.start(?:TapClick|KeyboardAssist|FocusVisible)\(/g;
/** Finds the style rule whose `:has()` would make the browser search the whole screen after each change. */
const SEARCH = /ion-header\.header-ios:not\(\.header-collapse-main\):has\([^{}]+\{opacity:0\}/;

/** Gives each control a module of its own, so that a page loads only the controls that it needs. */
export function separateControls(): Plugin {
  const text = readFileSync(source, 'utf8');
  const declarations = new Map<string, string>();
  const imports = new Map<string, string>();
  for (const node of parseAst(text).body) {
    if (node.type === 'VariableDeclaration')
      for (const { id } of node.declarations)
        if (id.type === 'Identifier') declarations.set(id.name, text.slice(node.start, node.end));
    if (node.type === 'ImportDeclaration')
      for (const { local } of node.specifiers) imports.set(local.name, text.slice(node.start, node.end));
  }
  const controls = new Set([...declarations.keys()].filter((name) => /^Ion[A-Z]/.test(name)));
  const shared = [...declarations.keys()].filter((name) => !controls.has(name));

  const all = [
    ...[...controls].map((name) => `export { ${name} } from '${moduleOf(name)}';`),
    `export * from '${BASE}';`,
  ].join('\n');
  const rest = [...controls, ...imports.keys()].reduce(
    (left, name) => left.replace(declarations.get(name) ?? imports.get(name)!, ''),
    text.replace(/^export \{(?=.*\bIonApp\b).*$/m, `export { ${shared.join(', ')} };`),
  );
  const words = new Set(rest.match(/[\w$]+/g));
  const base = [...new Set([...imports].flatMap(([name, all]) => (words.has(name) ? all : []))), rest].join('\n');

  function control(name: string): string {
    const declaration = declarations.get(name)!;
    const needs = new Set(declaration.match(/[\w$]+/g));
    needs.delete(name);
    const used = (names: Iterable<string>) => [...names].filter((other) => needs.has(other));
    return [
      ...new Set(used(imports.keys()).map((other) => imports.get(other))),
      ...used(controls).map((other) => `import { ${other} } from '${moduleOf(other)}';`),
      `import { ${used(shared).join(', ')} } from '${BASE}';`,
      `export ${declaration}`,
    ].join('\n');
  }

  /** Replaces an import of the whole package by imports of single controls. Otherwise the build would assume that
   *  each file needs all controls. */
  const importOf = (_whole: string, names: string) =>
    names
      .split(',')
      .map((name) => name.trim())
      .filter(Boolean)
      .map((name) => `import { ${name} } from '${controls.has(name) ? moduleOf(name) : BASE}';`)
      .join(' ');

  return {
    name: 'separate-controls',
    apply: 'build',
    enforce: 'pre',
    resolveId: (id) => (id === PACKAGE ? `${source}?all` : id.startsWith(`${source}?`) ? id : undefined),
    load(id) {
      if (!id.startsWith(`${source}?`)) return;
      const name = id.split('?control=')[1];
      const code = name ? control(name) : id === BASE ? base : all;
      return { code, moduleSideEffects: false };
    },
    transform(code, id) {
      if (code.includes(`'${PACKAGE}'`)) return code.replace(IMPORT, importOf);
      if (SEARCH.test(code)) return code.replace(SEARCH, '');
      if (!/\/@ionic\/core\/components\/ion-/.test(id)) return;
      const files = new Set([AWAITED, OF_START].flatMap((part) => [...code.matchAll(part)].map(([, file]) => file!)));
      const bring = (text: string, file: string, index: number) =>
        `import * as fetched${index} from ${file};\n${text.replaceAll(`import(${file})`, `Promise.resolve(fetched${index})`)}`;
      if (files.size) return [...files].reduce(bring, code);
    },
  };
}
