import type { Ref } from 'vue';

/** `value()` reads and `value(v)` writes: how scripts of editions use a widget. Screens use v-model. */
export const valueAccess =
  <T>(model: Ref<T>) =>
  (...written: [] | [T]): T => {
    if (written.length) model.value = written[0] as T;
    return model.value;
  };
