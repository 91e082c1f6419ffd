import { type Component, defineAsyncComponent, h } from 'vue';
import { ComponentScreen } from '../../shell/navigation/component-view';
import type { ScreenOfScript } from '../../shell/navigation/public-view-service';

/** A template of the page, or what a script has put beside the application. Any other element with that id can hold what
 *  a user has typed, and the markup runs as code. */
export const elementOf = (id: string): Element | null =>
  document.querySelector(['template', 'script', 'body > '].map((place) => `${place}#${CSS.escape(id)}`).join());

const ScriptPopup = defineAsyncComponent(() => import('./ScriptPopup.vue'));

/** The look of a popup whose markup a script has put on the page. */
export function popupOfScript(elementId: string): Component | undefined {
  const element = elementOf(elementId.slice(1));
  if (!element) return;
  const markup = element.innerHTML;
  // The popup takes over its id.
  element.remove();
  return Object.assign(({ vm }: { vm: object }) => h(ScriptPopup, { markup, vm }), { props: ['vm'] });
}

/** What a view of a script shows: the ready element that it is opened with, else its markup, bound to its view model. */
export const screenOfScript: ScreenOfScript = async (elementId, { viewTemplate, title }) => {
  const element = elementOf((viewTemplate ?? elementId).slice(1));
  if (!element && !viewTemplate) return { default: ComponentScreen };
  if (!element) console.error(`The page has no template "${viewTemplate}": the view "${elementId}" is empty.`);
  const { default: ScriptScreen } = await import('./ScriptScreen.vue');
  // The page's own templates are empty views.
  const markup = element?.innerHTML ?? '';
  const name = title ?? (element as HTMLElement | null)?.dataset.title;
  // The view takes over its id.
  if (!viewTemplate) element?.remove();
  const draw = ({ vm }: { vm: object }) =>
    'element' in vm ? h(ComponentScreen as Component, { vm }) : h(ScriptScreen, { vm, elementId, markup, title: name });
  return { default: Object.assign(draw, { props: ['vm'] }) as never };
};
