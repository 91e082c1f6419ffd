/*
 * Defines two persistent sections with tab strips, which share one placeholder screen. Their ids
 * are plain strings, so each text must stay unique among views.
 */
import { defineView } from '../shell/navigation/view-service';

export const conditionsView = defineView({
  viewId: 'condition',
  elementId: '#tabstrip-condition',
  screen: () => import('../shell/placeholder/SectionPlaceholder.vue'),
  isPersistent: true,
  hasTabStrip: true,
});

export const remindersView = defineView({
  viewId: 'reminders',
  elementId: '#tabstrip-reminders',
  screen: () => import('../shell/placeholder/SectionPlaceholder.vue'),
  isPersistent: true,
  hasTabStrip: true,
});
