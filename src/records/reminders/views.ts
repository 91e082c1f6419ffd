import { defineView } from '../../shell/navigation/view-service';

export const ReminderViews = {
  main: defineView({
    viewId: Symbol('main'),
    elementId: '#main-reminders-default',
    screen: () => import('./main/RemindersMainScreen.vue'),
    transition: 'slide:left',
    isPersistent: true,
    keepsPerson: true,
    restsUnseen: true,
  }),
  view: defineView({
    viewId: Symbol('view'),
    elementId: '#main-reminders-view',
    screen: () => import('./reminder/ReminderScreen.vue'),
    transition: 'slide:left',
  }),
  empty: defineView({
    viewId: 'reminders-empty',
    elementId: '#main-reminders-empty',
    screen: () => import('./RemindersEmptyScreen.vue'),
    transition: 'slide:left',
  }),
};
