/*
 * Defines the booking views and ties each view id to an element and a screen. The two persistent
 * views belong to sections with a tab strip; the others open with a slide transition.
 */
import { defineView } from '../shell/navigation/view-service';

/**
 * Four views share this screen. The import runs when the function is called, not when this module
 * loads.
 */
const screen = () => import('./page/OrdavioPageScreen.vue');

export const calendarsView = defineView({
  viewId: 'calendars',
  elementId: '#tabstrip-calendars',
  screen,
  isPersistent: true,
  hasTabStrip: true,
});

export const appointmentsView = defineView({
  viewId: 'appointments',
  elementId: '#tabstrip-appointments',
  screen,
  isPersistent: true,
  hasTabStrip: true,
});

export const openBookingView = defineView({
  viewId: 'openBooking',
  elementId: '#open-booking',
  screen,
  transition: 'slide:left',
});

export const favoriteDoctorsView = defineView({
  viewId: 'favoriteDoctors',
  elementId: '#favorite-doctors',
  screen,
  transition: 'slide:left',
});

export const confirmAppointmentView = defineView({
  viewId: 'confirmAppointmentView',
  elementId: '#confirm-appointment',
  screen: () => import('./confirmation/ConfirmAppointmentScreen.vue'),
  transition: 'slide:left',
});
