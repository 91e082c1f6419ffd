import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import type { Plugin } from 'vite';

const PACKAGE = /^.*\/node_modules\/(@[^/]+\/)?[^/]+/;
const LICENCE = /^(licen[sc]e|copying|notice)/i;

/** Packages whose licence file only describes the licence, without its full text. */
const TALKERS = ['@breezystack/lamejs'];

const read = (file: string | URL) => readFileSync(file, 'utf8').trim();

/** Returns the licence files beside a file and in the folders above it, up to its package. Fonts, for example, have
 *  licences of their own. */
function licencesOf(file: string, root: string): string[] {
  const folder = dirname(file);
  const own = readdirSync(folder)
    .filter((name) => LICENCE.test(name))
    .map((name) => join(folder, name));
  return folder === root ? own : [...licencesOf(folder, root), ...own];
}

/** Returns two plugins that together write the licences of all packages in the build into `licences/`. `notePackages`
 *  collects the packages, and `writeLicences` then writes their licences. Web workers are built separately, and their
 *  builds need only `notePackages`. */
export function licences(): { notePackages: Plugin; writeLicences: Plugin } {
  const texts = new Map<string, Set<string>>();
  return {
    notePackages: {
      name: 'note-packages',
      apply: 'build',
      generateBundle(_options, bundle) {
        const files = Object.values(bundle).flatMap((file) =>
          file.type === 'chunk'
            ? Object.keys(file.modules).filter((id) => file.modules[id]!.renderedLength)
            : file.originalFileNames.map((name) => resolve(name)),
        );
        for (const id of files) {
          const file = id.replace(/^\0|\?.*$/g, '');
          const root = PACKAGE.exec(file)?.[0];
          if (!root) continue;
          const known = texts.get(root) ?? new Set();
          texts.set(root, known);
          for (const licence of licencesOf(file, root)) known.add(licence);
        }
      },
    },
    writeLicences: {
      name: 'write-licences',
      apply: 'build',
      generateBundle() {
        for (const [root, found] of texts) {
          const { author, license, name, version } = JSON.parse(read(join(root, 'package.json')));
          const by = typeof author === 'object' ? author.name : author;
          const own = [...found].map(read);
          // Some packages have no licence file, or one without the full text. Their text comes from `licence-texts`. If
          // it is missing there, the build fails.
          if (!own.length || TALKERS.includes(name))
            own.push(read(new URL(`licence-texts/${license}.txt`, import.meta.url)));
          this.emitFile({
            type: 'asset',
            fileName: `licences/${name.replace('/', '-')}-${version}.txt`,
            source: [`${name} ${version}${by ? `, ${by}` : ''}: ${license}`, ...own].join('\n\n\n'),
          });
        }
      },
    },
  };
}
