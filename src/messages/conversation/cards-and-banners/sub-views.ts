/*
 * Lets a link lead on from the conversation into the waiting room. `openSubView` compares the
 * requested name with `subViews`, looks up the appointment in the thread and hands its card to the
 * waiting room service.
 */
import type { ThreadPart } from '../../model/thread-part';
import type { PatientThreadViewModel } from '../patient-thread-view-model';

interface SubViewRequest {
  subView: string;
  context?: { appointmentId?: string | number };
}

interface Members {
  subViews: { welcomeScreen: string };
  /** For links that lead further than into the conversation. */
  openSubView(request: SubViewRequest): void;
}

declare module '../patient-thread-view-model' {
  interface ThreadParts extends Members {}
}

export class SubViews implements ThreadPart {
  readonly members: Members = {
    subViews: { welcomeScreen: 'welcome_screen' },
    openSubView: ({ subView, context }) => {
      // Any other name is ignored without an error.
      if (subView === this.members.subViews.welcomeScreen) this.#openWaitingRoom(context?.appointmentId);
    },
  };

  constructor(private readonly thread: PatientThreadViewModel) {}

  /** A call that is on already isn't joined without a question. */
  #openWaitingRoom(appointmentId?: string | number): void {
    const appointments = this.thread.thread?.originalShare.ordavioAppointments ?? [];
    // Ids are compared as strings, because a link can give "17" where the record has 17.
    const appointment = appointmentId && appointments.find(({ od_id }) => String(od_id) === String(appointmentId));
    // Without a matching appointment, `card` is undefined and the waiting room service is still
    // called.
    const card = appointment ? this.thread.appointmentService.prepareAppointmentCard(appointment) : undefined;
    void this.thread.waitingRoomService.tryOpenRoom(card, false, false);
  }
}
