import { cloneVNode, defineComponent, markRaw, type PropType, type VNode } from 'vue';
import type { ViewRecord } from './view-entry';

/** View model of a view that only shows a ready element, such as `h(Welcome, { name })`. */
interface ComponentView {
  element: VNode;
  /** calls the element's prop `onNavigateBack` */
  onNavigateBack?(view: ViewRecord): void;
}

export const ComponentScreen = defineComponent({
  props: { vm: { type: Object as PropType<ComponentView>, required: true } },
  // An element can't be rendered twice, and its previous copy may still be sliding out of sight. So each render clones
  // it.
  setup: (props) => () => cloneVNode(props.vm.element),
});

export const componentView = (element: VNode): ComponentView =>
  markRaw({ element, onNavigateBack: (view) => element.props?.onNavigateBack?.(view) });
