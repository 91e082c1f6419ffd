import { type Component, defineAsyncComponent } from 'vue';

export interface Bench {
  name: string;
  /** folder of the control */
  folder: string;
  component: Component;
}

const files = import.meta.glob<{ default: Component }>('../**/*.bench.vue');

/** All bench files, in the order of their folders. */
export const benches: Bench[] = Object.entries(files).map(([path, load]) => {
  const parts = path.slice('../'.length, -'.bench.vue'.length).split('/');
  const name = parts.pop()!;
  return { name, folder: parts.join('/'), component: defineAsyncComponent(load) };
});
