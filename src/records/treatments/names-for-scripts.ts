import { addNames } from '../../shell/helpers/add-names';
import type { Services } from '../../shell/services';
import { entityNames } from '../core/names-for-scripts';
import type { TreatmentItem } from '../model/treatment';

/** What scripts of editions find of the treatments beside what the application calls itself. They follow their conditions
 *  without being told. */
export function publishTreatmentNames(services: Services): void {
  const { dialogs, moduleService, navigation } = services;
  const module = moduleService.getModuleByName('treatment')!;
  const names = entityNames(services);
  addNames(module, {
    openTreatmentMenu: (event?: Event) =>
      names.openEntityMenu(module.currentChildEntity!, 'Treatment', event?.currentTarget as Element),
    /** Whether a name can be taken over from the leaflet. */
    onSelectTreatmentName(): boolean {
      if (dialogs.checkForOffline()) return false;
      navigation.goBack(1);
      return true;
    },
    treatmentEditor: {
      treatmentInfo: module.treatmentInfo,
      openTreatment: (item: TreatmentItem) => module.prepareChildEntity(item),
      selectTreatmentName: (name: string) => module.selectTreatmentName(name),
    },
  });
  addNames(module, names);
}
