import { type Ref, ref, watch } from 'vue';

/** Turns true with `source` and stays so: most dialogs of a screen are never opened, and one that was keeps its content
 *  while it fades. */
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
