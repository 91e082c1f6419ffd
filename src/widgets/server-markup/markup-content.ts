import { defineComponent, type PropType, type VNode } from 'vue';
import { vVemoAudioSource } from '../binders/directives';
import type { Draw, Scope } from './scope';

/** Draws compiled markup with the names of a scope. */
export const MarkupContent = defineComponent({
  name: 'MarkupContent',
  directives: { vemoAudioSource: vVemoAudioSource },
  props: {
    draw: { type: Function as PropType<Draw>, required: true },
    names: { type: Object as PropType<Scope>, required: true },
  },
  setup: (props) => ((_, cache) => props.names.draw(props.draw, cache)) as (page: unknown, cache: unknown[]) => VNode,
});
