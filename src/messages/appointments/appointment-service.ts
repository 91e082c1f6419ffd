import type { Services } from '../../shell/services';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { Appointment } from '../model/appointment';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadPart } from '../model/thread-part';
import { followupsView } from '../views';
import { type AppointmentCard, appointmentCard } from './appointment-card';

declare module '../model/prepared-message' {
  interface PreparedMessage {
    /** nothing for an appointment that can't be read */
    aptData?: AppointmentCard;
  }
}

declare module '../conversation/patient-thread-view-model' {
  interface ThreadParts {
    appointmentService: AppointmentService;
  }
}

/** What the booking platform offers once its section is there. */
interface Calendars {
  manageAppointment?(appointmentId: string, site?: string): void;
}

/** Appointments in a conversation: their cards, the next one on top, and the ways to manage, book and pay them. */
export class AppointmentService implements ThreadPart {
  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Services,
  ) {}

  /** One that was moved leaves its older messages without a card. */
  skip({ customMessageData }: ThreadMessage): boolean {
    const appointment = customMessageData?.ordavioApt;
    if (!appointment) return false;
    const all = this.#all();
    if (all.some(({ aptId }) => aptId === appointment.aptId)) return false;
    return Boolean(all.find(({ od_id }) => od_id === appointment.od_id)?.aptCanceled);
  }

  onCard(card: PreparedMessage): void {
    const appointment = card.customD?.ordavioApt;
    if (appointment) card.aptData = this.prepareAppointmentCard(appointment);
  }

  /** A payment or a change shows on the cards that are there. */
  beforeNew(): void {
    for (const card of this.thread.threadMessages) if (card.aptData) this.thread._refreshMessageUI(card);
  }

  prepareAppointmentCard(appointment: Appointment): AppointmentCard | undefined {
    const { originalShare, otherParticipant } = this.thread.thread!;
    try {
      return appointmentCard(appointment, originalShare, otherParticipant, this.services);
    } catch (error) {
      this.services.reports.trackError(error);
      return;
    }
  }

  /** Brings the appointment's own message to the top. */
  showCurrent(): void {
    const id = this.thread.thread?.currentVideoApt?.aptId;
    const card = this.thread.threadMessages.find(({ customD }) => customD?.ordavioApt?.aptId === id);
    if (card) this.thread.trigger('scrollMessageOnTop', { messageIndex: card.messageIndex });
  }

  get canManage(): boolean {
    return Boolean(this.#calendars()?.manageAppointment);
  }

  manage({ od_id, siteLocation }: Pick<Appointment, 'od_id' | 'siteLocation'>): void {
    this.#calendars()?.manageAppointment?.(od_id, siteLocation);
  }

  get canBook(): boolean {
    return Boolean(this.thread.otherParticipant?.bookingSite || this.#country());
  }

  book(): void {
    const { ordavioHelper } = this.services;
    const site = this.thread.otherParticipant?.bookingSite;
    if (site) ordavioHelper.openOrdavioUrl(site);
    else if (this.#country()) ordavioHelper.openOrdavioPage('', this.#country());
  }

  async showFollowups(card: AppointmentCard): Promise<void> {
    const { FollowupsViewModel } = await import('./followups-view-model');
    const followups = new FollowupsViewModel(card, this.#all(), this.services);
    followups.bind('openEvent', ({ ordavioApt }) => this.manage(ordavioApt));
    this.services.viewService.navigateToView(followupsView, followups);
  }

  #all(): Appointment[] {
    return this.thread.thread?.originalShare.ordavioAppointments ?? [];
  }

  #country(): string | undefined {
    return (this.services.user.customData as { calendarCountry?: string }).calendarCountry;
  }

  #calendars(): Calendars | undefined {
    return this.services.moduleService.getModuleByName('calendars') as unknown as Calendars | undefined;
  }
}
