import { computed, type Directive, reactive, ref, watch } from 'vue';
import { watchNear } from '../repeaters/watch-near';

/** number of rows that fill the height of most phones */
const STEP = 12;

/** Lazy rendering of a long list. Render the rows in `drawn`, and below them an empty element with the height of the
 *  rows that aren't rendered yet (`left` is their number). With `v-near="drawMore"` on this element, more rows are
 *  rendered when it comes near the visible part of the page. `first`: number of rows that are rendered from the start.
 *  Pass 0 for a list below another long list. */
export function useRowsNear<Item>(items: () => readonly Item[], first = STEP) {
  const count = ref(first);
  // When the list gets shorter, `count` shrinks with it. Otherwise the next long list, perhaps that of another patient,
  // would be rendered with too many rows at once.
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

/** Directive that calls the given function when the element comes near the visible part of the page. Calls it again
 *  after each rendering if the element is still near. */
export const vNear: Directive<HTMLElement, () => void> = {
  mounted: (element, { value }) => watchAnew(element, value),
  updated: (element, { value }) => watchAnew(element, value),
  unmounted: (element) => ends.get(element)?.(),
};
