// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { createApp, h, nextTick, ref, withDirectives } from 'vue';
import { neighboursOf, vKeepsFocus } from './keep-focus';

// When "a" goes, no control was before it, so the first one left follows. When "c" goes, nothing
// follows "b", and the directive falls back to "b" because it passes a selector as `rows`.
test.each([
  ['the first', 'a', 'b'],
  ['one between', 'b', 'c'],
  ['the last', 'c', 'b'],
])('after %s row has gone, the focus is on its neighbour', async (_which, gone, expected) => {
  const rows = ref(['a', 'b', 'c']);
  const draw = () => h('ul', [rows.value.map((name) => h('li', { key: name }, h('button', { id: name })))]);
  const root = document.body.appendChild(document.createElement('div'));
  const app = createApp(() => withDirectives(draw(), [[vKeepsFocus]]));
  app.mount(root);
  document.getElementById(gone)!.focus();
  rows.value = rows.value.filter((name) => name !== gone);
  await nextTick();
  // The directive moves the focus in a time-out of its own, so timers must run before the check.
  await new Promise((resolve) => setTimeout(resolve));
  expect(document.activeElement?.id).toBe(expected);
  app.unmount();
});

// Without `rows` there is no fallback to the control before: if only "back" is left, nothing gets
// the focus, and the empty id is that of the body.
test.each([
  ['what has come in its place', ['back', 'news', 'write'], 'news'],
  ['what followed it', ['back', 'write'], 'write'],
  ['whatever is still to come', ['back'], ''],
])('a control that goes while another view is shown leaves the focus to %s', (_what, left, expected) => {
  // Buttons that stay must remain the same elements, because `neighboursOf` recognises the earlier
  // controls by identity. A newly created "back" would count as a follower and get the focus.
  const draw = (names: string[]) => {
    for (const old of document.querySelectorAll('button')) if (!names.includes(old.id)) old.remove();
    document.body.append(
      ...names.map(
        (name) => document.getElementById(name) ?? Object.assign(document.createElement('button'), { id: name }),
      ),
    );
  };
  draw(['back', 'answer', 'write']);
  // Must come before the removal, since the position of "answer" among the other controls can be
  // compared only while it is in the document.
  const goOn = neighboursOf(document.getElementById('answer')!, document.body);
  draw(left);
  goOn();
  expect(document.activeElement?.id).toBe(expected);
});

// In the second case the next control is "view", but it lies outside the message, which still has
// a child. So the `article` itself gets the focus.
test.each([
  ['the button in its place', '<p>Rated</p><button id="change">', 'change'],
  ['what is left of the message', '<p>Missed</p>', 'asks'],
  ['the next message, as nothing is left', '', 'view'],
])('a button of a message that goes leaves the focus to %s', async (_what, left, expected) => {
  document.body.innerHTML = `<article><button id="old"></button></article>
    <article id="asks"><button id="answer"></button></article><article><button id="view"></button></article>`;
  const goOn = neighboursOf(document.getElementById('answer')!, document.body);
  document.getElementById('asks')!.innerHTML = left;
  goOn();
  expect(document.activeElement?.id).toBe(expected);
});
