// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { createApp, defineComponent, h, nextTick, shallowRef } from 'vue';
import { raiseDataEvents } from './data-events';

test('who hears that a list is bound finds its rows on the page', async () => {
  const items = shallowRef(['a', 'b']);
  const log: string[] = [];
  const page = document.createElement('div');
  const List = defineComponent({
    setup() {
      raiseDataEvents(
        () => items.value,
        (event: string) => void log.push(`${event} ${page.textContent}`),
      );
      return () =>
        h(
          'ul',
          items.value.map((item) => h('li', item)),
        );
    },
  });
  const app = createApp(List);
  app.mount(page);
  items.value = ['c'];
  await nextTick();
  // At first, "dataBinding" comes during `setup`, when the page is still empty, and "dataBound"
  // after mounting. After the change, the first watcher runs before the list is rendered again and
  // still finds "ab"; the one with `flush: 'post'` finds "c".
  expect(log).toEqual(['dataBinding ', 'dataBound ab', 'dataBinding ab', 'dataBound c']);
  app.unmount();
});
