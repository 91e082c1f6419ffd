import { defineView } from '../../shell/navigation/view-service';

const conditionScreen = () => import('./view/ConditionScreen.vue');

export const conditionListView = defineView({
  viewId: 'condition-list',
  elementId: '#tabstrip-condition',
  screen: () => {
    // Prefetches the screen of a single condition, because the section often opens with it instead of the list. If that
    // fails, the screen is loaded when it opens.
    conditionScreen().catch(() => {});
    return import('./list/ConditionListScreen.vue');
  },
  hasTabStrip: true,
  restsUnseen: true,
});

/** View that asks how the patient feels. It opens if the person shown has no active conditions. */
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
