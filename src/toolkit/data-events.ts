import { onMounted, watch } from 'vue';

interface DataEvents {
  (event: 'dataBinding'): void;
  (event: 'dataBound'): void;
}

/** Emits "dataBinding" before a list is rendered with new data, and "dataBound" afterwards. For the first data, both
 *  are emitted before the list is rendered. */
export function raiseDataEvents(source: () => readonly unknown[], emit: DataEvents): void {
  // The array is copied, because the watchers would otherwise not notice items that are added to the same array.
  const data = () => [...source()];
  watch(data, () => emit('dataBinding'), { immediate: true });
  onMounted(() => emit('dataBound'));
  watch(data, () => emit('dataBound'), { flush: 'post' });
}
