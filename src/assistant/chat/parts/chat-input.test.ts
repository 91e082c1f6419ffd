// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { createApp } from 'vue';
import ChatInput from './ChatInput.vue';

// Enter sends unless Shift makes it a line break or an input method uses it to end a composed
// word. The last row leaves `isComposing` unset, so `keyCode` 229 is then the sole sign of
// composition.
test.each<[key: string, KeyboardEventInit, isSent: boolean]>([
  ['Enter', {}, true],
  ['Enter with Shift', { shiftKey: true }, false],
  ['Enter that ends a composed word', { isComposing: true, keyCode: 229 }, false],
  ['the same in Safari, where the word has ended before', { keyCode: 229 }, false],
])('%s', (_, init, isSent) => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const chat = { text: '你好', sendText: vi.fn() };
  const page = createApp(ChatInput, { chat });
  const root = document.body.appendChild(document.createElement('div'));
  page.mount(root);
  root.querySelector('textarea')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, ...init }));
  // `Number(isSent)` is 1 or 0, so one line checks both that a press sends once and that the other
  // presses send nothing.
  expect(chat.sendText).toHaveBeenCalledTimes(Number(isSent));
  page.unmount();
  vi.unstubAllGlobals();
});
