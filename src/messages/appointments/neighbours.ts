/*
 * Looks up the waiting room and the payments on a conversation's view model, typed with just the
 * methods needed here. The casts check nothing, so renaming either property elsewhere compiles but
 * gives undefined here.
 */
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { AppointmentCard } from './appointment-card';

interface WaitingRoom {
  tryOpenRoom(appointment: AppointmentCard | undefined, isDirect: boolean, isAudio: boolean): void;
}

interface Payments {
  payAppointment(appointment: AppointmentCard): void;
}

/** Parts of other features. Without one, what needs it isn't offered. */
export const roomOf = (thread: PatientThreadViewModel): WaitingRoom | undefined =>
  (thread as { waitingRoomService?: WaitingRoom }).waitingRoomService;

export const paymentsOf = (thread: PatientThreadViewModel): Payments | undefined =>
  (thread as { paymentService?: Payments }).paymentService;
