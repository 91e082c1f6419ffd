import {
  type ComponentInternalInstance,
  type Directive,
  type EffectScope,
  isVNode,
  type VNodeNormalizedChildren,
} from 'vue';

/** Adds a field that Vue's types leave out: `scope` holds a component's rendering and its watchers. */
type Component = ComponentInternalInstance & { scope: EffectScope };

/** Directive: while its value is true, components inside the element neither render nor run watchers. */
export const vRests: Directive<Element, boolean> = {
  beforeUpdate: (_element, { oldValue, value }, _now, { children }) => {
    if (oldValue && !value) tell(children, (scope) => scope.resume());
  },
  updated: (_element, { oldValue, value }, { children }) => {
    if (value && !oldValue) tell(children, (scope) => scope.pause());
  },
};

function tell(children: VNodeNormalizedChildren, act: (scope: EffectScope) => void): void {
  if (!Array.isArray(children)) return;
  for (const child of children) {
    if (!isVNode(child)) continue;
    const component = child.component as Component | null;
    if (component) {
      act(component.scope);
      tell([component.subTree], act);
    } else tell(child.children, act);
  }
}
