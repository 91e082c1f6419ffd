import { computed, inject, watchEffect } from 'vue';
import { personShown } from '../../../shell/storage/person-shown';
import { useServices } from '../../../shell/use-services';
import { isForLanguage } from '../engine/component-code';
import type { ComponentMeta } from '../model/installed-protocol';
import { openProtocolKey } from '../show/open-protocol-key';

/** Shared code of the widgets `ProtocolForm`, `ProtocolPages` and `ProtocolProviders`. */
export function useComponent(options: { componentId?: string; startButton?: boolean }, start: () => unknown) {
  const vm = inject(openProtocolKey)!;
  const services = useServices();
  const componentId = computed(
    () => options.componentId || vm.protocol.meta.components?.find(isForLanguage)?.componentId || '',
  );
  // Registers the widget again whenever `componentId` changes. This happens when a protocol's layout repeats a widget
  // for each item of a list, because Vue may then use the same widget for another item.
  watchEffect((onCleanup) => onCleanup(vm.addStartable(componentId.value, { start })));

  return {
    componentId,
    vm,
    /** Returns the key under which the device stores this widget's data for the person shown. */
    getUniqueId: (widget: string): string =>
      [personShown(services), vm.protocol.meta.key, widget, options.componentId].filter(Boolean).join('_'),
    getMeta: (): ComponentMeta | undefined => vm.getComponent(componentId.value)?.meta,
    /** Starts the component after a press anywhere in the widget. If the widget has a start button, only a press on
     *  that button counts. */
    press({ target }: Event) {
      if (!options.startButton || (target as Element).closest('[data-action="start"]')) start();
    },
  };
}
