import { defineView } from '../../shell/navigation/view-service';

/** The section's first view is one of these three. */
export const conditionListView = defineView({
  viewId: 'condition-list',
  elementId: '#tabstrip-condition',
  screen: () => import('./list/ConditionListScreen.vue'),
  hasTabStrip: true,
});

/** Nothing hurts: there is nothing to list yet. */
export const conditionStartView = defineView({
  viewId: 'condition-start',
  elementId: '#tabstrip-condition-create',
  screen: () => import('./start/ConditionStartScreen.vue'),
  hasTabStrip: true,
});

export const conditionView = defineView({
  viewId: 'condition',
  elementId: '#tabstrip-condition-view',
  screen: () => import('./view/ConditionScreen.vue'),
  hasTabStrip: true,
});
