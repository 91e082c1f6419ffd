import { copyFileSync, cpSync, existsSync, mkdirSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { basename, dirname, join, resolve } from 'node:path';
import { Script } from 'node:vm';
import type { Plugin } from 'vite';

/** A clinic's own files. Each takes the place of the application's file of that name; README tells of them. */
export const CLINIC = 'clinic';
/** In it: what the phone's application has in place of the site's. */
export const PHONE = 'phone';

/** The folder may be a checkout of its own. */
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

/** Browsers leave out a whole script with a typing error, or with a name that the one before it has declared for good:
 *  patients would see the application without the clinic's name. Answers what the next script is read behind. */
function checkScript(path: string, before = ''): string {
  if (!existsSync(path)) return '';
  const script = readFileSync(path, 'utf8');
  try {
    new Script(before + script, { filename: path, lineOffset: 1 - before.split('\n').length });
    // Whether it is strict counts for itself alone.
    return `;${script}\n;`;
  } catch (error) {
    // Its stack begins with the file and the line.
    throw new Error(`A typing error in ${(error as Error).stack?.split('\n    at ')[0]}`);
  }
}

const COMMENTS = /^\s*\/\/.*$/gm;

/** Clinics that are older than their folder have their settings and scripts in the last build, which is emptied next. */
function saveOldFiles(output: string, folder: string, shipped: string): void {
  const scripts = join(output, 'white');
  const names = existsSync(scripts) ? readdirSync(scripts, { recursive: true }) : [];
  /** The build's own settings file says nothing. */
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
