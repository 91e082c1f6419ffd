import { createApp, h } from 'vue';
import MarkupView from './MarkupView.vue';

/** Renders markup once and returns it as HTML. The result doesn't follow the view model, and presses have no effect. */
export function renderMarkup(markup: string, vm: object): string {
  const element = document.createElement('div');
  const page = createApp({ render: () => h(MarkupView, { markup, vm }) });
  page.mount(element);
  const text = element.innerHTML;
  page.unmount();
  return text;
}
