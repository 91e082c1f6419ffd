import { computed, type Directive, reactive, ref, watch } from 'vue';
import { watchNear } from '../repeaters/watch-near';

/** number of rows that fill the height of most phones */
const STEP = 12;

/** Lazy rendering of a long list: returns its first rows. Put `vNear` on an element that keeps room for the others; it
 *  renders more rows when it comes near the visible part of the page. A list below another long one starts with `first`
 *  = 0. */
export function useRowsNear<Item>(items: () => readonly Item[], first = STEP) {
  const count = ref(first);
  // When the list gets shorter, for example because another patient is shown, it starts with few rows again.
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

/** Directive that calls its value while the element is near the visible part of the page, once after each rendering. */
export const vNear: Directive<HTMLElement, () => void> = {
  mounted: (element, { value }) => watchAnew(element, value),
  updated: (element, { value }) => watchAnew(element, value),
  unmounted: (element) => ends.get(element)?.(),
};
