import { type Component, defineAsyncComponent, resolveComponent as findComponent } from 'vue';
import { roles } from '../roles';

// Functions that compiled markup may call. They are exported by name, because all of Vue would make the first download
// of every page larger.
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

/** Returns the component for a tag. "role-tooltip" stands for the widget with the role "tooltip". */
export function resolveComponent(name: string): Component | string {
  const role = name.replace(/^role-/, '');
  if (role === name) return findComponent(name);
  const widget = widgets.get(role) ?? defineAsyncComponent(roles[role]!.load);
  widgets.set(role, widget);
  return widget;
}
