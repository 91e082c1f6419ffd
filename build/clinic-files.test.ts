/*
 * Runs real Vite builds of tiny applications in temporary folders, to check how a clinic's files
 * are laid over the output, kept from an earlier build and checked for errors. `application`
 * returns functions that share one root folder. The tests build repeatedly in that folder, so a
 * later build meets the output of the one before.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { build } from 'vite';
import { expect, test, vi } from 'vitest';
import { clinicFiles } from './clinic-files';

/** Creates a small application for a test. Returns functions that write its files, build it, and read files. */
function application(files: Record<string, string>) {
  const root = mkdtempSync(join(tmpdir(), 'clinic-'));
  const write = (name: string, text: string) => {
    mkdirSync(dirname(join(root, name)), { recursive: true });
    writeFileSync(join(root, name), text);
  };
  // This `config.js` is nothing but a comment, which is how the plugin recognizes settings that
  // aren't a clinic's. A test's own files are spread after these, so they can replace them.
  const shipped = { 'index.html': '<p>Hello</p>', 'public/config.js': '// Settings', 'public/icons/icon.svg': 'ours' };
  for (const [name, text] of Object.entries({ ...shipped, ...files })) write(name, text);
  const run = (isForPhone = false) =>
    build({
      root,
      configFile: false,
      logLevel: 'silent',
      // Prevents Vite from searching for a file with PostCSS settings, because the search would still be running when
      // the test's thread ends.
      css: { postcss: {} },
      plugins: [clinicFiles(isForPhone)],
      build: { outDir: isForPhone ? 'dist-phone' : 'dist' },
    });
  const read = (name: string) => (existsSync(join(root, name)) ? readFileSync(join(root, name), 'utf8') : undefined);
  return { read, run, write };
}

test('a clinic’s files take the place of ours in each build, and stay as they are', async () => {
  const { read, run, write } = application({
    'clinic/config.js': 'ofTheClinic',
    'clinic/icons/icon.svg': 'its sign',
    'clinic/phone/config.js': 'ofItsPhones',
    'clinic/.git/config': 'secret',
  });
  await run();
  // The second build finds the clinic's settings in `dist` and newer ones in `public`, and the
  // clinic's must still win.
  write('public/config.js', '// Settings of the next version');
  await run();
  const built = ['config.js', 'icons/icon.svg', 'phone/config.js', '.git/config'].map((name) => read(`dist/${name}`));
  expect(built).toEqual(['ofTheClinic', 'its sign', undefined, undefined]);
  expect(read('clinic/config.js')).toBe('ofTheClinic');
  await run(true);
  // The phone's folder is copied after the common one, so its `config.js` wins. It has no icon, so
  // the common one stays.
  expect([read('dist-phone/config.js'), read('dist-phone/icons/icon.svg')]).toEqual(['ofItsPhones', 'its sign']);
});

test('settings and scripts that a clinic has put into an earlier build are kept in its folder', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { read, run, write } = application({
    'dist/config.js': '// Ours\nwindow.isWhiteLabel = true;',
    'dist/white/clinic.js': 'limits',
    'dist/icons/icon.svg': 'ours, of an earlier version',
    'dist-phone/config.js': '// Settings of an earlier version\n',
  });
  await run();
  for (const folder of ['clinic', 'dist'])
    expect([read(`${folder}/config.js`), read(`${folder}/white/clinic.js`)]).toEqual([
      '// Ours\nwindow.isWhiteLabel = true;',
      'limits',
    ]);
  // Only `config.js` and the files in `white/` are kept, so an old icon isn't mistaken for the
  // clinic's.
  expect(read('clinic/icons/icon.svg')).toBeUndefined();
  await run(true);
  // Without its comment line this `config.js` is empty, so it counts as the application's own.
  expect(read('clinic/phone/config.js')).toBeUndefined();

  // one warning for `config.js`, and one for `white/clinic.js`
  expect(warn).toHaveBeenCalledTimes(2);
  write('clinic/config.js', 'newer');
  await run();
  expect([read('clinic/config.js'), read('dist/config.js')]).toEqual(['newer', 'newer']);
});

const mistyped = 'const one = 1;\nconst { two three } = one;';

test.each([
  ['config.js', { 'config.js': mistyped }],
  ['clinic.js', { 'clinic.js': mistyped }],
  ['phone/config.js', { 'phone/config.js': mistyped }],
  // Both scripts declare the same global name, which is an error in the second one.
  ['clinic.js', { 'config.js': '// Settings\nconst site = 1;', 'clinic.js': '// Functions\nconst site = 2;' }],
])('a typing error in %s ends the build, and the last one stays: %#', async (name, scripts) => {
  const { read, run, write } = application({});
  await run();
  for (const [script, text] of Object.entries(scripts)) write(`clinic/${script}`, text);
  // The page changes too, so `Hello` in `dist` shows that the failed build ended before it wrote
  // the page.
  write('index.html', '<p>Newer</p>');
  await expect(run()).rejects.toThrow(`${name}:2`);
  expect(read('dist/index.html')).toContain('Hello');
});
