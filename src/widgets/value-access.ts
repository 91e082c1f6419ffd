import type { Ref } from 'vue';

/** Returns a function by which scripts of clinics read or set the model. Screens use `v-model`. */
export const valueAccess =
  <T>(model: Ref<T>) =>
  (...written: [] | [T]): T => {
    if (written.length) model.value = written[0] as T;
    return model.value;
  };
