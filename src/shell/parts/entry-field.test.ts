// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { createApp } from 'vue';
import EntryField from './EntryField.vue';

test('a search hears each letter of a word that the keyboard composes', () => {
  const search = vi.fn();
  const page = createApp(EntryField, { modelValue: '', label: 'Medicine', 'onUpdate:modelValue': search });
  const root = document.createElement('div');
  page.mount(root);
  const input = root.querySelector('input')!;
  input.dispatchEvent(new Event('compositionstart'));
  for (input.value of ['i', 'ib']) input.dispatchEvent(new Event('input'));
  expect(search.mock.calls).toEqual([['i'], ['ib']]);
  page.unmount();
});
