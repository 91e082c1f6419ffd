import { onMounted, onUnmounted, type Ref, shallowRef } from 'vue';
import { afterFrame } from './after-frame';

/** Turns true once the user has seen what the component draws first. What isn't seen with that can follow: after all that the
 *  components inside leave for later themselves. */
export function useSeen(): Readonly<Ref<boolean>> {
  const isSeen = shallowRef(false);
  const follow = () => {
    isSeen.value = true;
  };
  onMounted(() => onUnmounted(afterFrame(follow)));
  return isSeen;
}
