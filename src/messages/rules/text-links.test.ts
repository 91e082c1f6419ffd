/*
 * Runs `textPieces` on a table of texts and compares the links it finds.
 */
import { expect, test } from 'vitest';
import { textPieces } from './text-links';

test.each([
  ['Plain text. Nothing more.', []],
  ['See https://clinic.example/plan?day=3 today', ['https://clinic.example/plan?day=3']],
  ['(www.clinic.example. Then call.', ['//www.clinic.example']],
  ['http://a.example/x,y and WWW.B.example;z', ['http://a.example/x', '//WWW.B.example']],
  ['More about it here (https://example.com/plan).', ['https://example.com/plan']],
  ['Did you see [www.clinic.example/a_(b)]: it helps', ['//www.clinic.example/a_(b)']],
  ['“Read http://a.example/x”! And www.b.example/y?', ['http://a.example/x', '//www.b.example/y']],
  [
    'See www.clinic.example/plan: it helps. Or https://клиника.example/план…',
    ['//www.clinic.example/plan', 'https://клиника.example/план'],
  ],
  ['http://localhost:8080 has no dot', []],
  ['javascript:alert(1) <b>www</b>', []],
  // Long texts that would block the page if the search for links were slow.
  [`${'www'.repeat(200_000)} end`, []],
  [`${'www)'.repeat(200_000)} end`, []],
  [`www.a.example${')!'.repeat(200_000)}`, ['//www.a.example']],
])('the links of "%.40s"', (text, links) => {
  const pieces = textPieces(text);
  expect(pieces.flatMap(({ link }) => link ?? [])).toEqual(links);
  // The joined pieces must restore the text exactly, so the added `//` may appear only in `link`.
  expect(pieces.map((piece) => piece.text).join('')).toBe(text);
});
