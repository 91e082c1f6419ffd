import type { Ref } from 'vue';

/** Returns a function that reads the model, or writes it if called with a value. For scripts of clinics; screens use
 *  `v-model`. */
export const valueAccess =
  <T>(model: Ref<T>) =>
  (...written: [] | [T]): T => {
    if (written.length) model.value = written[0] as T;
    return model.value;
  };
