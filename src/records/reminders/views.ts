import { defineView } from '../../shell/navigation/view-service';

const list = {
  screen: () => import('./main/RemindersMainScreen.vue'),
  transition: 'slide:left',
  isPersistent: true,
  keepsPerson: true,
  restsUnseen: true,
} as const;

export const ReminderViews = {
  main: defineView({ ...list, viewId: Symbol('main'), elementId: '#main-reminders-default' }),
  /** Same view as `main`, but with another address. It is used while no item has a schedule, because a clinic's
   *  scripts rely on this address. */
  empty: defineView({ ...list, viewId: 'reminders-empty', elementId: '#main-reminders-empty' }),
  view: defineView({
    viewId: Symbol('view'),
    elementId: '#main-reminders-view',
    screen: () => import('./reminder/ReminderScreen.vue'),
    transition: 'slide:left',
  }),
};
