import { type Ref, ref, watch } from 'vue';

/** Lazy mounting: returns a ref that turns true with `source` and stays true. */
export function onceTrue(source: Ref<boolean> | (() => boolean)): Ref<boolean> {
  const wasTrue = ref(false);
  watch(
    source,
    (isTrue) => {
      wasTrue.value ||= isTrue;
    },
    { immediate: true },
  );
  return wasTrue;
}
