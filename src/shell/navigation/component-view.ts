import { cloneVNode, defineComponent, markRaw, type PropType, type VNode } from 'vue';
import type { ViewRecord } from './view-entry';

/** View model of a view that only shows a Vue element, such as `h(Welcome, { name })`. */
interface ComponentView {
  element: VNode;
  /** called when the view is closed */
  onNavigateBack?(view: ViewRecord): void;
}

export const ComponentScreen = defineComponent({
  props: { vm: { type: Object as PropType<ComponentView>, required: true } },
  // When the view opens again, its old screen may still show `element`, and Vue can't render an element twice.
  setup: (props) => () => cloneVNode(props.vm.element),
});

export const componentView = (element: VNode): ComponentView =>
  markRaw({ element, onNavigateBack: (view) => element.props?.onNavigateBack?.(view) });
