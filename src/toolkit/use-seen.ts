import { onMounted, onUnmounted, type Ref, shallowRef } from 'vue';
import { afterFrame } from './after-frame';

/** Returns a ref that turns true after the component's first paint. */
export function useSeen(): Readonly<Ref<boolean>> {
  const isSeen = shallowRef(false);
  const follow = () => {
    isSeen.value = true;
  };
  onMounted(() => onUnmounted(afterFrame(follow)));
  return isSeen;
}
