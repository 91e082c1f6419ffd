import { defineView } from '../shell/navigation/view-service';

export const searchView = defineView({
  viewId: 'search',
  elementId: '#tabstrip-search',
  screen: () => import('../shell/placeholder/SectionPlaceholder.vue'),
  isPersistent: true,
  hasTabStrip: true,
});

export const calendarsView = defineView({
  viewId: 'calendars',
  elementId: '#tabstrip-calendars',
  screen: () => import('../shell/placeholder/SectionPlaceholder.vue'),
  isPersistent: true,
  hasTabStrip: true,
});

export const appointmentsView = defineView({
  viewId: 'appointments',
  elementId: '#tabstrip-appointments',
  screen: () => import('../shell/placeholder/SectionPlaceholder.vue'),
  isPersistent: true,
  hasTabStrip: true,
});
