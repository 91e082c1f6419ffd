/*
 * Registers the views for lab results and adds a row to the profile that opens their list. The
 * list's view model is imported only when the row is opened, so registering doesn't load it.
 */
import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { labIcon } from './icon';
import { labResultsView, labResultViews } from './views';

export function registerLabs(services: Services): void {
  const { featureParts, profileRows, viewService } = services;
  viewService.registerViews([labResultsView, ...Object.values(labResultViews)]);
  profileRows.push({
    name: 'lab-results',
    text: texts.labResults,
    icon: labIcon,
    group: 'person',
    order: 20,
    open: () =>
      void viewService.navigateToView(labResultsView, async () => {
        // Both waits run in parallel, and the view model is loaded only after both have finished.
        const [{ LabResultsViewModel }] = await Promise.all([
          import('./list/lab-results-view-model'),
          featureParts.ready('profile'),
        ]);
        return LabResultsViewModel.load(services);
      }),
  });
}
