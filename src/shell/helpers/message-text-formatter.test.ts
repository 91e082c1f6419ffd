// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { MessageTextFormatter } from './message-text-formatter';

test('markup of a plan becomes text, and its addresses links', () => {
  const plan = '<p>Rest <b>well</b>.</p>See www.back.example/a?b=1. <img src=x onerror=alert(1)>2 &lt; 3, www.nothing';
  expect(new MessageTextFormatter(plan).plainText().replaceLinks().result()).toEqual([
    { text: 'Rest well.\nSee ' },
    { text: 'www.back.example/a?b=1', isLink: true },
    { text: '. 2 < 3, www.nothing' },
  ]);
});

test('a text that was typed stays as it is', () => {
  // Without `plainText()` the tags are ordinary characters. The match ends before ")", and the
  // closing quotation mark is then cut off.
  expect(new MessageTextFormatter('<b>1 & 2</b> (“HTTPS://a-b.example/c”), bye').replaceLinks().result()).toEqual([
    { text: '<b>1 & 2</b> (“' },
    { text: 'HTTPS://a-b.example/c', isLink: true },
    { text: '”), bye' },
  ]);
});

test('no text takes long', () => {
  const dots = '.'.repeat(200_000);
  // Each "<br" fails at the next "<", so the search doesn't run through the rest of the text every
  // time.
  const breaks = '<br'.repeat(100_000);
  expect(new MessageTextFormatter(`www.a.b${dots}c`).replaceLinks().result()).toHaveLength(1);
  expect(new MessageTextFormatter(breaks).plainText().result()).toEqual([{ text: '' }]);
});
