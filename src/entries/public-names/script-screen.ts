import { type Component, defineAsyncComponent, h } from 'vue';
import { ComponentScreen } from '../../shell/navigation/component-view';
import type { ScreenOfScript } from '../../shell/navigation/public-view-service';

/** Finds a clinic's template. A search of all elements could find a user's text, which would then run as code. */
export const elementOf = (id: string): Element | null =>
  document.querySelector(['template', 'script', 'body > '].map((place) => `${place}#${CSS.escape(id)}`).join());

const ScriptPopup = defineAsyncComponent(() => import('./ScriptPopup.vue'));

/** Returns a component for a popup whose HTML a script has added to the page. */
export function popupOfScript(elementId: string): Component | undefined {
  const element = elementOf(elementId.slice(1));
  if (!element) return;
  const markup = element.innerHTML;
  // Removes the element, because the popup gets the same id.
  element.remove();
  return Object.assign(({ vm }: { vm: object }) => h(ScriptPopup, { markup, vm }), { props: ['vm'] });
}

/** Resolves with the component for a view that a script has opened. */
export const screenOfScript: ScreenOfScript = async (elementId, { viewTemplate, title }) => {
  const element = elementOf((viewTemplate ?? elementId).slice(1));
  if (!element && !viewTemplate) return { default: ComponentScreen };
  if (!element) console.error(`The page has no template "${viewTemplate}": the view "${elementId}" is empty.`);
  const { default: ScriptScreen } = await import('./ScriptScreen.vue');
  // Without a template, the view is empty.
  const markup = element?.innerHTML ?? '';
  const name = title ?? (element as HTMLElement | null)?.dataset.title;
  // Removes an element that has the view's own id, because scripts would find that element instead of the view.
  if (!viewTemplate) element?.remove();
  const draw = ({ vm }: { vm: object }) =>
    'element' in vm ? h(ComponentScreen as Component, { vm }) : h(ScriptScreen, { vm, elementId, markup, title: name });
  return { default: Object.assign(draw, { props: ['vm'] }) as never };
};
