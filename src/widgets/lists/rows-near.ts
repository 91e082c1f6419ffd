import { computed, type Directive, reactive, ref, watch } from 'vue';
import { watchNear } from '../repeaters/watch-near';

/** number of rows that fill the height of most phones */
const STEP = 12;

/** Lazy rendering of a long list: render `drawn`, and below it an empty element with `v-near="drawMore"`. */
export function useRowsNear<Item>(items: () => readonly Item[], first = STEP) {
  const count = ref(first);
  // Shrinks `count` with the list, so that the next long list isn't rendered all at once.
  watch(
    () => items().length,
    (length) => {
      count.value = Math.min(count.value, length + STEP);
    },
  );
  return reactive({
    drawn: computed(() => items().slice(0, count.value)),
    /** Number of rows that aren't rendered yet. The list's template ends with an empty element that is as high as these
     *  rows, so that the scroll bar has the right length from the start. */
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

/** Directive that calls a function when the element comes near the visible part of the page. */
export const vNear: Directive<HTMLElement, () => void> = {
  mounted: (element, { value }) => watchAnew(element, value),
  // Calls the function again if the element is still near after a rendering.
  updated: (element, { value }) => watchAnew(element, value),
  unmounted: (element) => ends.get(element)?.(),
};
