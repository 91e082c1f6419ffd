import { format, texts } from '../../localization';
import type { Services } from '../../shell/services';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { Appointment } from '../model/appointment';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadPart } from '../model/thread-part';
import type { ThreadRecord } from '../model/thread-record';
import { followupsView } from '../views';
import { type AppointmentCard, appointmentCard } from './appointment-card';
import { latestRecord } from './appointment-times';

declare module '../model/prepared-message' {
  interface PreparedMessage {
    /** Appointment of the message. Undefined if the message isn't about an appointment, or if the appointment's record
     *  is invalid. */
    aptData?: AppointmentCard;
  }
}

declare module '../conversation/patient-thread-view-model' {
  interface ThreadParts extends AppointmentMembers {
    appointmentService: AppointmentService;
    /** Appointment that is running now, or the next one, for the strip above the messages. */
    appointmentInfo?: { visible: boolean; currentVideoApt?: AppointmentCard };
    /** True if the patient can't write, because the doctor requires a paid appointment and there is none. */
    showAppointmentRequired?: boolean;
    appointmentRequiredDesc?: string;
  }
}

interface Press {
  data?: PreparedMessage;
  preventDefault?(): void;
}

interface AppointmentMembers {
  appointment_manage(press: Press): void;
  appointment_book(press?: Press): void;
  appointment_pay(press: Press): void;
  /** A clinic's scripts use this name, so its spelling mistake must stay. */
  appointment_showFolloups(press: Press): void;
  current_apt_click(press?: Press): void;
}

/** Appointments in a conversation: their cards, the strip with the next one, and the buttons to manage, book and pay
 *  for them. */
export class AppointmentService implements ThreadPart {
  readonly members: AppointmentMembers = {
    appointment_manage: (press) => this.#onCard(press, (_card, appointment) => this.manage(appointment)),
    appointment_book: () => this.book(),
    appointment_pay: (press) => this.#onCard(press, (card) => this.thread.paymentService.payAppointment(card)),
    appointment_showFolloups: (press) => this.#onCard(press, (card) => void this.showFollowups(card)),
    current_apt_click: (press) => {
      press?.preventDefault?.();
      void this.showCurrent();
    },
  };

  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Services,
  ) {}

  onThread({ appointmentRequired, currentVideoApt, otherName }: ThreadRecord): void {
    const { thread } = this;
    thread.appointmentInfo = currentVideoApt ? { visible: true, currentVideoApt } : { visible: false };
    thread.showAppointmentRequired = Boolean(appointmentRequired);
    thread.appointmentRequiredDesc = appointmentRequired ? format(texts.doctorProvidesVideo, otherName) : '';
    // Redraws the cards of appointments, because the conversation's new record may contain a payment or a changed time.
    for (const card of thread.threadMessages) if (card.aptData) thread._refreshMessageUI(card);
  }

  /** Returns true if no card is shown for this message. An appointment gets a new record when it is moved or cancelled,
   *  and each message belongs to one of these records. The message is skipped if its own record no longer exists and
   *  the latest record of the same appointment is cancelled. */
  skip({ customMessageData }: ThreadMessage): boolean {
    const appointment = customMessageData?.ordavioApt;
    if (!appointment) return false;
    const all = this.#all();
    // Each record has its own `aptId`. All records of an appointment have the same `od_id`, by which `latestRecord`
    // finds the latest one.
    if (all.some(({ aptId }) => aptId === appointment.aptId)) return false;
    return Boolean(latestRecord(appointment, all)?.aptCanceled);
  }

  onCard(card: PreparedMessage): void {
    const appointment = card.customD?.ordavioApt;
    if (appointment) card.aptData = this.prepareAppointmentCard(appointment);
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

  /** Returns the card for the latest record of the appointment, even if an older record is given. */
  latestCard(appointment: Pick<Appointment, 'od_id'>): AppointmentCard | undefined {
    const latest = latestRecord(appointment, this.#all());
    return latest && this.prepareAppointmentCard(latest);
  }

  /** Returns the next video consultation. A consultation that can be joined has priority over an earlier one that
   *  can't, for example because it isn't paid yet. */
  nextCall(): AppointmentCard | undefined {
    const calls = this.#all()
      .map((appointment) => this.prepareAppointmentCard(appointment))
      .filter((card) => card !== undefined)
      .filter(({ aptCanceled, aptInPerson, isPastApt }) => !aptCanceled && !aptInPerson && !isPastApt)
      .sort((a, b) => a.startsAt.getTime() - b.startsAt.getTime());
    return calls.find(({ callBtnVisible }) => callBtnVisible) ?? calls[0];
  }

  async showCurrent(): Promise<void> {
    const current = this.thread.thread?.currentVideoApt;
    if (current) await this.showCard(current);
  }

  /** Scrolls to the message about the appointment. If necessary, older messages are loaded to find it. */
  async showCard({ aptId }: Pick<Appointment, 'aptId'>): Promise<void> {
    const { thread } = this;
    const find = () => thread.threadMessages.find(({ customD }) => customD?.ordavioApt?.aptId === aptId);
    let known = 0;
    while (!find() && thread.hasHistory && thread.threadMessages.length > known) {
      known = thread.threadMessages.length;
      await thread.loadHistory();
    }
    const card = find();
    if (card) thread.trigger('scrollMessageOnTop', { messageIndex: card.messageIndex });
  }

  manage({ od_id, siteLocation }: Pick<Appointment, 'od_id' | 'siteLocation'>): void {
    this.services.moduleService.getModuleByName('calendars')?.manageAppointment(od_id, siteLocation);
  }

  get canBook(): boolean {
    return Boolean(this.thread.otherParticipant?.bookingSite || this.services.user.customData.calendarCountry);
  }

  book(): void {
    const calendars = this.services.moduleService.getModuleByName('calendars');
    const site = this.thread.otherParticipant?.bookingSite;
    if (site) calendars?.openBookingUrl(site);
    else calendars?.openStartPage();
  }

  async showFollowups(card: AppointmentCard): Promise<void> {
    const { FollowupsViewModel } = await import('./followups-view-model');
    const followups = new FollowupsViewModel(card, this.#all(), this.services);
    followups.bind('openEvent', ({ ordavioApt }) => this.manage(ordavioApt));
    this.services.viewService.navigateToView(followupsView, followups);
  }

  #onCard(press: Press, act: (card: AppointmentCard, appointment: Appointment) => void): void {
    press.preventDefault?.();
    const { aptData, customD } = press.data ?? {};
    if (aptData && customD?.ordavioApt) act(aptData, customD.ordavioApt);
  }

  #all(): Appointment[] {
    return this.thread.thread?.originalShare.ordavioAppointments ?? [];
  }
}
