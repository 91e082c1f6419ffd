import { copyFileSync, cpSync, existsSync, mkdirSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { basename, dirname, join, resolve } from 'node:path';
import { Script } from 'node:vm';
import type { Plugin } from 'vite';

/** Folder with a clinic's own files. Each one replaces the application's file of the same name, as `docs/clinic.md`
 *  explains. */
export const CLINIC = 'clinic';
/** Folder inside `CLINIC`, with files for the phone's application only. */
export const PHONE = 'phone';

/** Returns false for hidden files: the clinic's folder may be a Git checkout, and its `.git` folder must not be
 *  copied. */
const isShown = (path: string) => !basename(path).startsWith('.');

export function clinicFiles(isForPhone: boolean): Plugin {
  let folder: string;
  let output: string;
  const put = (from: string, isWanted = isShown) => {
    if (existsSync(from))
      cpSync(from, output, { recursive: true, dereference: true, filter: (path) => path === from || isWanted(path) });
  };
  return {
    name: 'clinic-files',
    apply: 'build',
    configResolved({ build, publicDir, root }) {
      folder = resolve(root, CLINIC);
      output = resolve(root, build.outDir);
      saveOldFiles(output, isForPhone ? join(folder, PHONE) : folder, publicDir);
      checkScript(join(folder, 'clinic.js'));
      for (const settings of ['config.js', join(PHONE, 'config.js')])
        checkScript(join(folder, 'clinic.js'), checkScript(join(folder, settings)));
    },
    writeBundle() {
      if (this.environment.name !== 'client') return;
      const ofPhone = join(folder, PHONE);
      put(folder, (path) => isShown(path) && path !== ofPhone);
      if (isForPhone) put(ofPhone);
    },
  };
}

/** Reads a clinic's script and returns it in a form to which another script can be appended. Returns an empty text if
 *  the file doesn't exist. Throws if the script has a syntax error, or declares a name that the script `before` has
 *  declared with `const` or `let`. */
function checkScript(path: string, before = ''): string {
  if (!existsSync(path)) return '';
  const script = readFileSync(path, 'utf8');
  try {
    new Script(before + script, { filename: path, lineOffset: 1 - before.split('\n').length });
    // A "use strict" has an effect only at the very beginning of a text, and then for the whole text. The ";" before it
    // switches it off. This is necessary because the next script is appended to this one for its check, and may not
    // work in strict mode.
    return `;${script}\n;`;
  } catch (error) {
    // The error's stack begins with the file and the line.
    throw new Error(`A typing error in ${(error as Error).stack?.split('\n    at ')[0]}`);
  }
}

const COMMENTS = /^\s*\/\/.*$/gm;

/** Copies a clinic's `config.js` and its files in `white/` from the previous build, before the new build deletes
 *  them. */
function saveOldFiles(output: string, folder: string, shipped: string): void {
  const scripts = join(output, 'white');
  const names = existsSync(scripts) ? readdirSync(scripts, { recursive: true }) : [];
  /** Returns whether a file of the previous build belongs to the clinic. A `config.js` with nothing but comments is the
   *  application's own. */
  const isOwn = (name: string) =>
    name === 'config.js'
      ? readFileSync(join(output, name), 'utf8').replace(COMMENTS, '').trim()
      : !existsSync(join(shipped, name));
  for (const name of ['config.js', ...names.map((script) => join('white', String(script)))]) {
    const [old, own] = [join(output, name), join(folder, name)];
    if (!existsSync(old) || !statSync(old).isFile() || existsSync(own) || !isOwn(name)) continue;
    mkdirSync(dirname(own), { recursive: true });
    copyFileSync(old, own);
    console.warn(`${old} is in ${own} now: change it there, or delete both.`);
  }
}
