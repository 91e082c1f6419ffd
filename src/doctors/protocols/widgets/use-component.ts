import { computed, inject, watchEffect } from 'vue';
import { personShown } from '../../../shell/storage/person-shown';
import { useServices } from '../../../shell/use-services';
import { isForLanguage } from '../engine/component-code';
import type { ComponentMeta } from '../model/installed-protocol';
import { openProtocolKey } from '../show/open-protocol-key';

/** What the widgets of a protocol's layout have in common: the component that they stand for, which changes when a loop
 *  draws other items. Without a name it is the first one. */
export function useComponent(options: { componentId?: string; startButton?: boolean }, start: () => unknown) {
  const vm = inject(openProtocolKey)!;
  const services = useServices();
  const componentId = computed(
    () => options.componentId || vm.protocol.meta.components?.find(isForLanguage)?.componentId || '',
  );
  watchEffect((onCleanup) => onCleanup(vm.addStartable(componentId.value, { start })));

  return {
    componentId,
    vm,
    /** names what the device keeps for the widget, of the person whose app it is */
    getUniqueId: (widget: string): string =>
      [personShown(services), vm.protocol.meta.key, widget, options.componentId].filter(Boolean).join('_'),
    getMeta: (): ComponentMeta | undefined => vm.getComponent(componentId.value)?.meta,
    /** A press anywhere starts it, or only one on the control that is made for that. */
    press({ target }: Event) {
      if (!options.startButton || (target as Element).closest('[data-action="start"]')) start();
    },
  };
}
