import { createApp, h } from 'vue';
import MarkupView from './MarkupView.vue';

/** Draws markup once, as text for whoever puts it on the page. Nothing in it follows the view model or can be pressed. */
export function renderMarkup(markup: string, vm: object): string {
  const element = document.createElement('div');
  const page = createApp({ render: () => h(MarkupView, { markup, vm }) });
  page.mount(element);
  const text = element.innerHTML;
  page.unmount();
  return text;
}
