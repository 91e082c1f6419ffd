// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { createApp, h, nextTick, ref, withDirectives } from 'vue';
import { vKeepsFocus } from './keep-focus';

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
  await new Promise((resolve) => setTimeout(resolve));
  expect(document.activeElement?.id).toBe(expected);
  app.unmount();
});
