import type { Services } from '../../shell/services';
import { AddVitalViewModel } from './add/add-vital-view-model';
import { VitalDetailsViewModel } from './details/vital-details-view-model';
import { addVitalViews, vitalDetailsView } from './views';

/** What scripts of editions find of the vitals beside what the application calls itself. One class serves all signs, and
 *  its `vital` says which. */
export function publishVitalNames({ dialogs, moduleService, publicNames, user, viewService }: Services): void {
  const module = moduleService.getModuleByName('vitals')!;
  publicNames.addTo('vitals', { detailsBaseViewModel: VitalDetailsViewModel, addBaseViewModel: AddVitalViewModel });
  const additions = Object.values(addVitalViews).map(({ elementId }) => elementId);
  Object.assign(module, {
    /** The list and the charts follow the record: reading it again is all there is to do. */
    render: () => module.refresh(),
    getParentViewModel: (viewId: string) =>
      additions.includes(viewId) ? viewService.getViewModel(vitalDetailsView) : undefined,
    async loadAsyncFeaturesConfig() {
      try {
        return { defaultUnits: await user.getFeatureFlag('defaultUnits') };
      } catch (error) {
        void dialogs.showMessage(error);
      }
    },
  });
}
