import type { Plugin } from 'vite';
import { english } from '../src/localization/texts/english.ts';

const PREFIX = 'virtual:texts/';

type Table = Record<string, unknown>;

/** Tables of the other languages, laid over the English one. */
export type Languages = Record<string, Table>;

/** `virtual:texts/de` is the whole German table, so that a page loads one file and merges nothing. */
export function texts(languages: Languages): Plugin {
  return {
    name: 'texts',
    resolveId: (id) => (id.startsWith(PREFIX) ? `\0${id}` : undefined),
    load(id) {
      if (!id.startsWith(`\0${PREFIX}`)) return;
      const table = { ...english, ...languages[id.slice(PREFIX.length + 1)] };
      // Parsing a text is quicker than evaluating an object of this size.
      return `export default JSON.parse(${JSON.stringify(JSON.stringify(table))})`;
    },
  };
}
