// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { textWithLinks, withoutMarkup } from './text-with-links';

test('markup of a plan becomes text, and its addresses links', () => {
  const plan = '<p>Rest <b>well</b>.</p>See www.back.example/a?b=1. <img src=x onerror=alert(1)>2 &lt; 3, www.nothing';
  expect(textWithLinks(withoutMarkup(plan))).toEqual([
    { text: 'Rest well.\nSee ' },
    { text: 'www.back.example/a?b=1', isLink: true },
    { text: '. 2 < 3, www.nothing' },
  ]);
});
