/*
 * Joins compiled markup to a scope: Vue calls the returned render function, which runs `draw`
 * through `Scope.draw`, so names are looked up in `names`.
 */
import { defineComponent, type PropType, type VNode } from 'vue';
import { createTextVNode } from '../../toolkit/drawing';
import { vVemoAudioSource } from '../binders/audio-source';
import type { Draw, Scope } from './scope';

/** Renders compiled markup, which can use the values and functions in `names`. */
export const MarkupContent = defineComponent({
  name: 'MarkupContent',
  directives: { vemoAudioSource: vVemoAudioSource },
  props: {
    draw: { type: Function as PropType<Draw>, required: true },
    names: { type: Object as PropType<Scope>, required: true },
  },
  setup(props) {
    // Vue passes its render cache as second argument. The cast below hides both parameters from
    // the type.
    const draw = (_page: unknown, cache: unknown[]): VNode => {
      const drawn = props.names.draw(props.draw, cache);
      return typeof drawn === 'string' ? createTextVNode(drawn) : drawn;
    };
    return draw as () => VNode;
  },
});
