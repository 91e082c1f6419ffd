import { createApp, h } from 'vue';
import MarkupView from './MarkupView.vue';

/** Renders markup once and returns the HTML. The HTML isn't updated when the view model changes, and its buttons do
 *  nothing. */
export function renderMarkup(markup: string, vm: object): string {
  const element = document.createElement('div');
  const page = createApp({ render: () => h(MarkupView, { markup, vm }) });
  page.mount(element);
  const text = element.innerHTML;
  page.unmount();
  return text;
}
