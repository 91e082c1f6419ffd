import { defineView } from '../../shell/navigation/view-service';

const conditionScreen = () => import('./view/ConditionScreen.vue');

/** The section opens with one of the next three views. */
export const conditionListView = defineView({
  viewId: 'condition-list',
  elementId: '#tabstrip-condition',
  screen: () => {
    // Prefetches the screen of a single condition, which is shown in place of the list if the patient has one. If that
    // fails, its view loads it again.
    conditionScreen().catch(() => {});
    return import('./list/ConditionListScreen.vue');
  },
  hasTabStrip: true,
  restsUnseen: true,
});

/** View for a person without active conditions. */
export const conditionStartView = defineView({
  viewId: 'condition-start',
  elementId: '#tabstrip-condition-create',
  screen: () => import('./start/ConditionStartScreen.vue'),
  hasTabStrip: true,
  isFirst: true,
});

export const conditionView = defineView({
  viewId: 'condition',
  elementId: '#tabstrip-condition-view',
  screen: conditionScreen,
  hasTabStrip: true,
  isFirst: true,
  restsUnseen: true,
});

export const SymptomEditViews = {
  edit: defineView({
    viewId: Symbol('edit'),
    elementId: '#tabstrip-condition-symptom',
    screen: () => import('./symptom/SymptomScreen.vue'),
    transition: 'slide:left',
    hasTabStrip: true,
  }),
};

export const ConditionNoteViews = {
  conditionNote: defineView({
    viewId: Symbol('conditionNote'),
    elementId: '#show-condition-note',
    screen: () => import('./notes/NoteScreen.vue'),
    transition: 'slide:left',
  }),
};

export const ConditionInfoViews = {
  showList: defineView({
    viewId: Symbol('showList'),
    elementId: '#tabstrip-condition-list-info',
    screen: () => import('./info/ConditionInfoListScreen.vue'),
    transition: 'slide:left',
    hasTabStrip: true,
  }),
  showInfo: defineView({
    viewId: Symbol('showInfo'),
    elementId: '#show-condition-info',
    screen: () => import('./info/ConditionInfoScreen.vue'),
    transition: 'slide:left',
  }),
};
