// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { createApp, defineComponent, h, nextTick, ref, watch, withDirectives } from 'vue';
import { vRests } from './rest-unseen';

// The row sits inside a plain `li` within a second component, so pausing has to pass through
// elements as well as component trees to reach it.
test('what changes behind another view is drawn once, when it is seen again', async () => {
  const [rests, dose] = [ref(false), ref('morning')];
  const drawn: string[] = [];
  const seen: string[] = [];
  const Row = defineComponent(() => {
    watch(dose, (now) => seen.push(now), { flush: 'post' });
    return () => {
      drawn.push(dose.value);
      return h('p', dose.value);
    };
  });
  const Screen = defineComponent(() => () => h('ul', [h('li', [h(Row)])]));
  const root = document.createElement('div');
  const app = createApp(() => withDirectives(h('main', [h(Screen)]), [[vRests, rests.value]]));
  app.mount(root);
  rests.value = true;
  await nextTick();
  // Both changes happen while the row is paused. Afterwards only "evening" is drawn and reported:
  // "noon" is skipped, because resuming runs the pending render and the pending watcher once, with
  // the latest value.
  for (const next of ['noon', 'evening']) {
    dose.value = next;
    await nextTick();
  }
  expect([root.textContent, drawn, seen]).toEqual(['morning', ['morning'], []]);
  rests.value = false;
  await nextTick();
  expect([root.textContent, drawn, seen]).toEqual(['evening', ['morning', 'evening'], ['evening']]);
  app.unmount();
});
