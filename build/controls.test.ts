import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { separateControls } from './controls.ts';

// Without a line that would fail while the control is drawn, and nobody would catch it.
test.each(['item-sliding', 'refresher', 'segment', 'toggle'])('a control brings its gestures along: %s', (name) => {
  const file = new URL(import.meta.resolve(`@ionic/core/components/ion-${name}.js`));
  const code = readFileSync(file, 'utf8');
  const { transform } = separateControls() as unknown as { transform(code: string, id: string): string };
  expect([code, transform(code, file.pathname)].map((text) => /\bimport\(/.test(text))).toEqual([true, false]);
});
