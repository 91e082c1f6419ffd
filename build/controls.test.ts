import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { separateControls } from './controls.ts';

function read(name: string) {
  const file = new URL(import.meta.resolve(`@ionic/core/components/${name}.js`));
  const code = readFileSync(file, 'utf8');
  const { transform } = separateControls() as unknown as { transform(code: string, id: string): string };
  return [code, transform(code, file.pathname)] as const;
}

test.each(['item-sliding', 'refresher', 'segment', 'toggle'])('a control brings its gestures along: %s', (name) => {
  expect(read(`ion-${name}`).map((text) => /\bimport\(/.test(text))).toEqual([true, false]);
});

test('the frame around all controls brings along what each start needs, and fetches only what some phones need', () => {
  // Takes the name of the start function from each `import(…).then(…)`, in the order of the file.
  const fetched = read('ion-app').map((text) =>
    [...text.matchAll(/import\("[^"]+"\)\.then.+?\.(\w+)\(/g)].map(([, name]) => name),
  );
  const forSomePhones = ['startStatusTap', 'startInputShims'];
  expect(fetched).toEqual([
    ['startTapClick', ...forSomePhones, 'startKeyboardAssist', 'startFocusVisible'],
    forSomePhones,
  ]);
});

test('a bar looks for no large title by its styles', () => {
  // The style rule is in a separate file whose name begins with `p-`, so that name is read from an
  // import in `ion-header`.
  const [, file] = /from"\.\/(p-[^"]+)\.js"/.exec(read('ion-header')[0])!;
  expect(read(file!).map((text) => text.includes(':has('))).toEqual([true, false]);
});
