import { computed, type Directive, reactive, ref, watch } from 'vue';
import { watchNear } from '../repeaters/watch-near';

/** fill the height of most phones */
const STEP = 12;

/** The first rows of a long list. `vNear` on an element that holds the place of the others draws more of them when it comes
 *  near the visible part of the page. A list below another long one begins with none. */
export function useRowsNear<Item>(items: () => readonly Item[], first = STEP) {
  const count = ref(first);
  // Another person's list begins anew.
  watch(
    () => items().length,
    (length) => {
      count.value = Math.min(count.value, length + STEP);
    },
  );
  return reactive({
    drawn: computed(() => items().slice(0, count.value)),
    left: computed(() => Math.max(0, items().length - count.value)),
    drawMore: () => {
      count.value += STEP;
    },
  });
}

const ends = new WeakMap<Element, () => void>();

function watchAnew(element: Element, tell: () => void) {
  ends.get(element)?.();
  ends.set(
    element,
    watchNear(element, (isNear) => isNear && tell()),
  );
}

/** Calls its value while the element is near the visible part of the page, once after each drawing. */
export const vNear: Directive<HTMLElement, () => void> = {
  mounted: (element, { value }) => watchAnew(element, value),
  updated: (element, { value }) => watchAnew(element, value),
  unmounted: (element) => ends.get(element)?.(),
};
