import { type Plugin, runnerImport } from 'vite';

type Tables = typeof import('../src/localization/texts/tables');

const PREFIX = '\0virtual:texts/';
const SIGN_IN = 'signin-';
const IMAGE = 'image-';

function findTable(tables: Tables, name: string): object {
  if (name === 'announcements') return tables.announcements();
  if (name.startsWith(IMAGE)) return tables.imageTable(name.slice(IMAGE.length));
  return name.startsWith(SIGN_IN) ? tables.signInTable(name.slice(SIGN_IN.length)) : tables.homeTable(name);
}

/** `virtual:texts/de` is the whole German table of the application and `virtual:texts/signin-de` that of the sign-in
 *  page, so that a page loads one text and merges nothing. A language is there as soon as it has files.
 *  `virtual:texts/announcements` is what notifications say, in all languages. */
export function texts(): Plugin {
  return {
    name: 'texts',
    resolveId: (id) => (`\0${id}`.startsWith(PREFIX) ? `\0${id}` : undefined),
    async load(id) {
      if (!id.startsWith(PREFIX)) return;
      const { module: tables, dependencies } = await runnerImport<Tables>('/src/localization/texts/tables.ts');
      for (const file of dependencies) this.addWatchFile(file);
      const table = findTable(tables, id.slice(PREFIX.length));
      // Parsing a text is quicker than evaluating an object of this size.
      return `export default JSON.parse(${JSON.stringify(JSON.stringify(table))})`;
    },
  };
}
