import { addNames } from '../../shell/helpers/add-names';
import type { Services } from '../../shell/services';
import { entityNames } from '../core/names-for-scripts';
import type { Treatment, TreatmentItem } from '../model/treatment';

/** What scripts of editions find of the treatments beside what the application calls itself. They follow their conditions
 *  without being told. */
export function publishTreatmentNames(services: Services): void {
  const { conditionRecords, dialogs, moduleService, navigation } = services;
  const module = moduleService.getModuleByName('treatment')!;
  const conditions = moduleService.getModuleByName('condition')!;
  /** A treatment stands on the screen of its condition. */
  const names = entityNames(services, (_, treatment) => {
    const condition = conditionRecords.find((treatment as Treatment | undefined)?.conditionId);
    if (condition && condition._id !== conditions.currentEntity?._id) conditions.showEntity(condition);
  });
  addNames(module, {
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
