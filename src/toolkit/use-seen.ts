import { onUnmounted, type Ref, shallowRef } from 'vue';
import { afterFrame } from './after-frame';

/** Turns true once the user has seen what the component draws first. What isn't seen with that can follow. */
export function useSeen(): Readonly<Ref<boolean>> {
  const isSeen = shallowRef(false);
  onUnmounted(
    afterFrame(() => {
      isSeen.value = true;
    }),
  );
  return isSeen;
}
