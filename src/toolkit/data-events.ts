import { watch } from 'vue';

interface DataEvents {
  (event: 'dataBinding'): void;
  (event: 'dataBound'): void;
}

/** Raises "dataBinding" before a list is drawn for new data and "dataBound" when it stands on the page. */
export function raiseDataEvents(source: () => readonly unknown[], emit: DataEvents): void {
  // A copy also notices what is added to the same list.
  const data = () => [...source()];
  watch(data, () => emit('dataBinding'), { immediate: true });
  watch(data, () => emit('dataBound'), { immediate: true, flush: 'post' });
}
