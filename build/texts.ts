import { type Plugin, runnerImport } from 'vite';

type Tables = typeof import('../src/localization/texts/tables');

const PREFIX = '\0virtual:texts/';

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
      const [language = '', page] = id.slice(PREFIX.length).split('-').reverse();
      const tableOf = { announcements: tables.announcements, signin: tables.signInTable }[page ?? language];
      const table = (tableOf ?? tables.homeTable)(language);
      // Parsing a text is quicker than evaluating an object of this size.
      return `export default JSON.parse(${JSON.stringify(JSON.stringify(table))})`;
    },
  };
}
