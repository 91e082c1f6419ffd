import { type Plugin, runnerImport } from 'vite';

type Tables = typeof import('../src/localization/texts/tables');
type Table = Record<string, unknown>;

const PREFIX = '\0virtual:texts/';
/** Placeholder for the texts that the home page needs at its start. The build replaces it by these texts. */
const PLACE = '"texts of the start"';
const SIGN_IN = 'signin-';
const IMAGE = 'image-';

function findTable(tables: Tables, name: string): object {
  if (name === 'announcements') return tables.announcements();
  if (name.startsWith(IMAGE)) return tables.imageTable(name.slice(IMAGE.length));
  return name.startsWith(SIGN_IN) ? tables.signInTable(name.slice(SIGN_IN.length)) : tables.homeTable(name);
}

// Parsing JSON is faster than evaluating an object of this size.
const moduleOf = (table: object) => `export default JSON.parse(${JSON.stringify(JSON.stringify(table))});`;

/** Provides the texts of a page as a virtual module, such as `virtual:texts/de`. */
export function texts(first: string[] = []): Plugin {
  /** The complete table of each language for the home page. `renderChunk` takes from it the few texts that the page
   *  needs at its start. The keys are the ids of the virtual modules. */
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
      // Writes all texts into a separate file, because the home page opens faster if it contains only a few texts.
      const source = JSON.stringify(table);
      const file = this.emitFile({ type: 'asset', name: `texts-${name}.json`, source });
      whole.set(id, table as Table);
      return `export default JSON.parse(${PLACE}); export const address = import.meta.ROLLUP_FILE_URL_${file};`;
    },
    // Creates the small table of texts with which the home page starts. The file with all texts arrives later. Until
    // then, the page can only show texts from the table.
    renderChunk(code, chunk, _options, { chunks }) {
      const id = Object.keys(chunk.modules).find((module) => whole.has(module));
      if (!id) return;
      // The table needs every text that is used by the code loaded at the start. It also needs the texts of the modules
      // in `first`: they are loaded separately, but shown before the file with all texts has arrived.
      const start = new Set([chunk, ...Object.values(chunks).filter((other) => first.includes(other.facadeModuleId!))]);
      for (const { imports } of start) for (const file of imports) start.add(chunks[file]!);
      const sources = [...start]
        .flatMap(({ modules }) => Object.keys(modules))
        .map((name) => this.getModuleInfo(name)?.code);
      // Looks at all words, not only at those after `texts.`, because some code reads a text by `texts[name]`.
      const words = new Set(sources.flatMap((source) => source?.match(/\w+/g) ?? []));
      const table = Object.fromEntries(Object.entries(whole.get(id)!).filter(([key]) => words.has(key)));
      return code.replace(PLACE, () => JSON.stringify(JSON.stringify(table)));
    },
  };
}
