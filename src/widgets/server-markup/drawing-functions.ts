import { type Component, defineAsyncComponent, resolveComponent as findComponent } from 'vue';
import { roles } from '../roles';

// What the compiler's code may call. By name, since the whole of Vue would join the first screen of every page.
export {
  camelize,
  capitalize,
  createBlock,
  createCommentVNode,
  createElementBlock,
  createElementVNode,
  createSlots,
  createTextVNode,
  createVNode,
  Fragment,
  guardReactiveProps,
  isMemoSame,
  mergeProps,
  normalizeClass,
  normalizeProps,
  normalizeStyle,
  openBlock,
  renderList,
  resolveDirective,
  resolveDynamicComponent,
  setBlockTracking,
  toDisplayString,
  toHandlerKey,
  toHandlers,
  vModelCheckbox,
  vModelDynamic,
  vModelRadio,
  vModelSelect,
  vModelText,
  vShow,
  withCtx,
  withDirectives,
  withKeys,
  withMemo,
  withModifiers,
} from '../../toolkit/drawing';

const widgets = new Map<string, Component>();

/** Widgets are found by their role, also one that a feature has added since. */
export function resolveComponent(name: string): Component | string {
  const role = name.replace(/^role-/, '');
  if (role === name) return findComponent(name);
  const widget = widgets.get(role) ?? defineAsyncComponent(roles[role]!.load);
  widgets.set(role, widget);
  return widget;
}
