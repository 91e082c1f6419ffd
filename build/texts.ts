import { type Plugin, runnerImport } from 'vite';

type Tables = typeof import('../src/localization/texts/tables');
type Table = Record<string, unknown>;

const PREFIX = '\0virtual:texts/';
/** Stands where the build writes the texts of the start. */
const PLACE = '"texts of the start"';
const SIGN_IN = 'signin-';
const IMAGE = 'image-';

function findTable(tables: Tables, name: string): object {
  if (name === 'announcements') return tables.announcements();
  if (name.startsWith(IMAGE)) return tables.imageTable(name.slice(IMAGE.length));
  return name.startsWith(SIGN_IN) ? tables.signInTable(name.slice(SIGN_IN.length)) : tables.homeTable(name);
}

// Parsing a text is quicker than evaluating an object of this size.
const moduleOf = (table: object) => `export default JSON.parse(${JSON.stringify(JSON.stringify(table))});`;

/** `virtual:texts/de` is the whole German table of the application and `virtual:texts/signin-de` that of the sign-in
 *  page, so that a page loads one text and merges nothing. A language is there as soon as it has files.
 *  `virtual:texts/announcements` is what notifications say, in all languages.
 *
 *  The built home page starts with the texts that its start reads, and `address` names the file of the whole table. `first`
 *  are modules that it imports as soon as it runs. */
export function texts(first: string[] = []): Plugin {
  /** tables of the home page, by module */
  const whole = new Map<string, Table>();
  let isBuild = false;
  return {
    name: 'texts',
    configResolved: ({ command }) => {
      isBuild = command === 'build';
    },
    resolveId: (id) => (`\0${id}`.startsWith(PREFIX) ? `\0${id}` : undefined),
    async load(id) {
      if (!id.startsWith(PREFIX)) return;
      const { module: tables, dependencies } = await runnerImport<Tables>('/src/localization/texts/tables.ts');
      for (const file of dependencies) this.addWatchFile(file);
      const name = id.slice(PREFIX.length);
      const table = findTable(tables, name);
      if (!isBuild || name === 'announcements' || name.includes('-'))
        return `${moduleOf(table)} export const address = undefined;`;
      const source = JSON.stringify(table);
      const file = this.emitFile({ type: 'asset', name: `texts-${name}.json`, source });
      whole.set(id, table as Table);
      return `export default JSON.parse(${PLACE}); export const address = import.meta.ROLLUP_FILE_URL_${file};`;
    },
    renderChunk(code, chunk, _options, { chunks }) {
      const id = Object.keys(chunk.modules).find((module) => whole.has(module));
      if (!id) return;
      const start = new Set([chunk, ...Object.values(chunks).filter((other) => first.includes(other.facadeModuleId!))]);
      for (const { imports } of start) for (const file of imports) start.add(chunks[file]!);
      const sources = [...start]
        .flatMap(({ modules }) => Object.keys(modules))
        .map((name) => this.getModuleInfo(name)?.code);
      // Some are read by the key that a list names.
      const words = new Set(sources.flatMap((source) => source?.match(/\w+/g) ?? []));
      const table = Object.fromEntries(Object.entries(whole.get(id)!).filter(([key]) => words.has(key)));
      return code.replace(PLACE, () => JSON.stringify(JSON.stringify(table)));
    },
  };
}
