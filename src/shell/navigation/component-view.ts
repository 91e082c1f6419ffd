import { cloneVNode, defineComponent, markRaw, type PropType, type VNode } from 'vue';
import type { ViewRecord } from './view-entry';

/** What a view shows that has no view model: a ready element such as `h(Welcome, { name })`. */
interface ComponentView {
  element: VNode;
  /** the element's own prop of that name */
  onNavigateBack?(view: ViewRecord): void;
}

export const ComponentScreen = defineComponent({
  props: { vm: { type: Object as PropType<ComponentView>, required: true } },
  // An element can be on the page only once, and the one before may still be sliding away.
  setup: (props) => () => cloneVNode(props.vm.element),
});

export const componentView = (element: VNode): ComponentView =>
  markRaw({ element, onNavigateBack: (view) => element.props?.onNavigateBack?.(view) });
