// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { createApp } from 'vue';
import EntryField from './EntryField.vue';
import SearchField from './SearchField.vue';

test.each([EntryField, SearchField])('a search hears each letter of a word that the keyboard composes', (field) => {
  const search = vi.fn();
  const page = createApp(field, { modelValue: '', label: 'Medicine', pause: 0, 'onUpdate:modelValue': search });
  const root = document.createElement('div');
  page.mount(root);
  const input = root.querySelector('input')!;
  // Vue's v-model on a text input holds back its updates from compositionstart to compositionend.
  // No compositionend follows here, so a field that relied on it would report neither value.
  input.dispatchEvent(new Event('compositionstart'));
  // The loop assigns each text to the input itself before the event is dispatched.
  for (input.value of ['i', 'ib']) input.dispatchEvent(new Event('input'));
  expect(search.mock.calls).toEqual([['i'], ['ib']]);
  page.unmount();
});
