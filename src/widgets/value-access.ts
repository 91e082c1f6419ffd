import type { Ref } from 'vue';

/** Returns a function that reads the model. If called with a value, the function sets the model first. Only scripts of
 *  clinics call it, because screens use `v-model`. */
export const valueAccess =
  <T>(model: Ref<T>) =>
  (...written: [] | [T]): T => {
    if (written.length) model.value = written[0] as T;
    return model.value;
  };
