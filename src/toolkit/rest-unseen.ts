import {
  type ComponentInternalInstance,
  type Directive,
  type EffectScope,
  isVNode,
  type VNodeNormalizedChildren,
} from 'vue';

/** Vue keeps it out of its types: what a component draws and watches. */
type Component = ComponentInternalInstance & { scope: EffectScope };

/** While its value is true, the components inside of the element draw and watch nothing. What has changed meanwhile is drawn
 *  once, together with the view that shows them again. */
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
