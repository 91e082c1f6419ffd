import { defineView } from '../../shell/navigation/view-service';

/** View with the list of lab results. All other views of lab results are opened from there. */
export const labResultsView = defineView({
  viewId: 'lab-results',
  elementId: '#tabstrip-profile-lab-results',
  screen: () => import('./list/LabResultsScreen.vue'),
  transition: 'slide:left',
  hasTabStrip: true,
});

export const labResultViews = {
  /** view for adding a result: the user picks a frequent test, searches for a test, or scans a lab sheet */
  create: defineView({
    viewId: 'create-lab-results',
    elementId: '#create-lab-results',
    screen: () => import('./add/AddLabResultScreen.vue'),
    transition: 'overlay:up',
  }),
  /** view for selecting the tests of a new panel */
  details: defineView({
    viewId: 'lab-result-details',
    elementId: '#lab-result-details',
    screen: () => import('./picker/LabPanelPickerScreen.vue'),
    transition: 'slide:left',
  }),
  panel: defineView({
    viewId: 'lab-panel',
    elementId: '#lab-panel',
    screen: () => import('./panel/LabPanelScreen.vue'),
    transition: 'slide:left',
  }),
  info: defineView({
    viewId: 'lab-item-info',
    elementId: '#lab-item-info',
    screen: () => import('./test/LabTestScreen.vue'),
    transition: 'slide:left',
  }),
};
