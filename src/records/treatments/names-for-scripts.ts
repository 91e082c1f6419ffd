import { addNames } from '../../shell/helpers/add-names';
import type { Services } from '../../shell/services';
import { entityNames } from '../core/names-for-scripts';
import type { Treatment, TreatmentItem } from '../model/treatment';

/** Adds functions to the treatments module that only a clinic's scripts call. */
export function publishTreatmentNames(services: Services): void {
  const { conditionRecords, dialogs, moduleService, navigation } = services;
  const module = moduleService.getModuleByName('treatment')!;
  const conditions = moduleService.getModuleByName('condition')!;
  /** Functions and hooks for scripts. To show a treatment, they show its condition, because treatments have no view of
   *  their own. */
  const names = entityNames(services, (_, treatment) => {
    const condition = conditionRecords.find((treatment as Treatment | undefined)?.conditionId);
    if (condition && condition._id !== conditions.currentEntity?._id) conditions.showEntity(condition);
  });
  addNames(module, {
    /** Closes the leaflet of a medicine. */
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
