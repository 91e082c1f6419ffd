import { defineView } from '../../shell/navigation/view-service';

/** View of the list, from which the other views are opened. */
export const labResultsView = defineView({
  viewId: 'lab-results',
  elementId: '#tabstrip-profile-lab-results',
  screen: () => import('./list/LabResultsScreen.vue'),
  transition: 'slide:left',
  hasTabStrip: true,
});

export const labResultViews = {
  /** choice of a result to add: frequent ones, search or scan */
  create: defineView({
    viewId: 'create-lab-results',
    elementId: '#create-lab-results',
    screen: () => import('./add/AddLabResultScreen.vue'),
    transition: 'overlay:up',
  }),
  /** selection of tests from a panel */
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
