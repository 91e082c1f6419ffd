import { type Component, defineAsyncComponent, h } from 'vue';
import { ComponentScreen } from '../../shell/navigation/component-view';
import type { ScreenOfScript } from '../../shell/navigation/public-view-service';

/** Finds a clinic's template by its id. */
export const elementOf = (id: string): Element | null =>
  // Searches only `<template>` and `<script>` elements and the direct children of the body. Any other element with this
  // id may show a text from a user, such as a message. If that element were taken for the template, the user's text
  // would run as code.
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

/** Resolves with the component for a view that a script has registered. */
export const screenOfScript: ScreenOfScript = async (elementId, { viewTemplate, title }) => {
  const element = elementOf((viewTemplate ?? elementId).slice(1));
  if (!element && !viewTemplate) return { default: ComponentScreen };
  if (!element) console.error(`The page has no template "${viewTemplate}": the view "${elementId}" is empty.`);
  const { default: ScriptScreen } = await import('./ScriptScreen.vue');
  // Without a template, the view is empty.
  const markup = element?.innerHTML ?? '';
  const name = title ?? (element as HTMLElement | null)?.dataset.title;
  // Without `viewTemplate`, the markup comes from an element that has the same id as the view. That element is removed,
  // because scripts that look for the view by its id would find the element instead.
  if (!viewTemplate) element?.remove();
  const draw = ({ vm }: { vm: object }) =>
    'element' in vm ? h(ComponentScreen as Component, { vm }) : h(ScriptScreen, { vm, elementId, markup, title: name });
  return { default: Object.assign(draw, { props: ['vm'] }) as never };
};
