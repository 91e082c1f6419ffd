import { type Component, defineAsyncComponent, h } from 'vue';
import { ComponentScreen } from '../../shell/navigation/component-view';
import type { ScreenOfScript } from '../../shell/navigation/public-view-service';

/** Returns a template of the page, or an element that a script has added to the body. Other elements are ignored,
 *  because they can contain text that a user has typed, and the HTML runs as code. */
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

/** Returns the component for a view that a script has opened. If the script's view model has a Vue element in its field
 *  `element`, the view shows this element. Otherwise it shows HTML from the page, bound to the view model. */
export const screenOfScript: ScreenOfScript = async (elementId, { viewTemplate, title }) => {
  const element = elementOf((viewTemplate ?? elementId).slice(1));
  if (!element && !viewTemplate) return { default: ComponentScreen };
  if (!element) console.error(`The page has no template "${viewTemplate}": the view "${elementId}" is empty.`);
  const { default: ScriptScreen } = await import('./ScriptScreen.vue');
  // Without a template, the view is empty.
  const markup = element?.innerHTML ?? '';
  const name = title ?? (element as HTMLElement | null)?.dataset.title;
  // Removes the element, because the view gets the same id.
  if (!viewTemplate) element?.remove();
  const draw = ({ vm }: { vm: object }) =>
    'element' in vm ? h(ComponentScreen as Component, { vm }) : h(ScriptScreen, { vm, elementId, markup, title: name });
  return { default: Object.assign(draw, { props: ['vm'] }) as never };
};
