import { onMounted, onUnmounted, type Ref, shallowRef } from 'vue';
import { afterFrame } from './after-frame';

/** Returns a ref that turns true once the first rendering of the component is painted. Content that isn't in sight at
 *  first can wait for this ref, so that the rest shows sooner. */
export function useSeen(): Readonly<Ref<boolean>> {
  const isSeen = shallowRef(false);
  const follow = () => {
    isSeen.value = true;
  };
  onMounted(() => onUnmounted(afterFrame(follow)));
  return isSeen;
}
