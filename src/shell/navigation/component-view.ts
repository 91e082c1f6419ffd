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
  // Vue can't render the same element twice. When the view opens again, its previous screen may still be sliding out of
  // sight. So each render uses a clone of the element.
  setup: (props) => () => cloneVNode(props.vm.element),
});

export const componentView = (element: VNode): ComponentView =>
  markRaw({ element, onNavigateBack: (view) => element.props?.onNavigateBack?.(view) });
