/*
 * Describes appointments as an extension of a conversation: `create` makes a service for the given
 * thread, the `appointment-card` template gets its component, and two blocks take the places
 * `over` and `bottom`.
 */
import type { ThreadExtension } from '../model/thread-part';
import AppointmentCard from './AppointmentCard.vue';
import AppointmentRequired from './AppointmentRequired.vue';
import AppointmentStrip from './AppointmentStrip.vue';
import { AppointmentService } from './appointment-service';

export const appointmentService: ThreadExtension = {
  create: (thread, services) => new AppointmentService(thread, services),
  cards: [{ templates: ['appointment-card'], component: AppointmentCard }],
  blocks: [
    { place: 'over', component: AppointmentStrip },
    { place: 'bottom', component: AppointmentRequired },
  ],
};
