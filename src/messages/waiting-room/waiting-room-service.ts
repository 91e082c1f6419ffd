import { texts } from '../../localization';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import { isRefused } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { currentAppointment } from '../appointments/appointment-times';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadPart } from '../model/thread-part';
import { callEntryOf, canMakeCalls } from './call-entry';
import { waitingRoomView } from './view';
import { type RoomAppointment, WaitingRoomViewModel } from './waiting-room-view-model';

/** milliseconds between two notices to the doctor */
const NOTICE_INTERVAL = 30_000;
/** a notice that didn't get through */
const RETRY_AFTER = 3000;
const CALL_VIEW = 'videoCall';

declare module '../conversation/patient-thread-view-model' {
  interface ThreadParts {
    waitingRoomService: WaitingRoomService;
  }
}

/** a press in a template of an edition */
interface CardClick {
  data?: { aptData?: RoomAppointment };
}

interface SubView {
  subView: string;
  context?: { appointmentId?: string | number };
}

/** Leads into the call that runs, or else into the room before the next appointment. */
export class WaitingRoomService implements ThreadPart {
  readonly waitingRoomViewModel = new WaitingRoomViewModel();
  readonly members = {
    openSubView: (place: SubView) => this.openSubView(place),
    onStartVideoCall: ({ data }: CardClick = {}) => void this.tryOpenRoom(data?.aptData),
    onStartAudioCall: ({ data }: CardClick = {}) => void this.tryOpenRoom(data?.aptData, true, true),
  };
  lastNotification = 0;
  readonly #endNotices: () => void;
  #retry?: ReturnType<typeof setTimeout>;

  constructor(
    readonly threadViewModel: PatientThreadViewModel,
    private readonly services: Services,
  ) {
    this.waitingRoomViewModel.bind('roomOpened', () => void this.notifyDoctor());
    this.waitingRoomViewModel.bind('joinVideoCall', () => this.onJoinVideoCall());
    // Who is in the room or in a call sees there that somebody calls.
    this.#endNotices = threadViewModel.getMessageController().bind('beforeNewMessagePopup', (notice) => {
      const isCall = notice.messagesData?.appendedMessages.some(({ allowJoinCall }) => allowJoinCall);
      if (isCall && (this.#isInRoom() || services.viewService.getCurrentViewId() === CALL_VIEW))
        notice.cancelPopup = true;
    });
  }

  dispose(): void {
    this.#endNotices();
    clearTimeout(this.#retry);
  }

  /** Calls begin and end with a message. */
  followsMessages(): boolean {
    return this.#isInRoom() || Boolean(callEntryOf(this.threadViewModel)?.isInCall);
  }

  /** A call that begins or ends changes what the room says. */
  afterNew(_cards: PreparedMessage[], messages: ThreadMessage[]): void {
    if (!this.#isInRoom() || !messages.some((one) => one.callRequestStart || one.callRequestEnd)) return;
    const appointment = this.prepareAptData();
    if (appointment) this.#openRoom(appointment);
  }

  findActiveCall(cards: PreparedMessage[] = []): PreparedMessage | undefined {
    return cards.findLast(
      ({ allowJoinCall, originalMessage: { callRequestStart, groupCallRequestStart } }) =>
        allowJoinCall && (callRequestStart || groupCallRequestStart),
    );
  }

  /** Without an appointment the next one counts. `directJoinCall`: a call that runs is joined at once. */
  async tryOpenRoom(appointment?: RoomAppointment, directJoinCall = true, isAudio = false): Promise<void> {
    const { app, dialogs, navigation } = this.services;
    const opening = { aptData: appointment, directJoinCall, cancel: false };
    WhiteLabelEventEmitter.Get().trigger('patientThread.beforeOpenWaitingRoom', opening);
    if (opening.cancel) return;
    if (!canMakeCalls()) {
      void dialogs.showMessage(texts.deviceNotSupported);
      return;
    }
    app.showLoading();
    try {
      const call = this.findActiveCall(this.threadViewModel.threadMessages);
      const next = appointment ?? this.prepareAptData();
      if (directJoinCall && call) callEntryOf(this.threadViewModel)?.joinVideoCall(call, isAudio);
      else if (next) {
        await navigation.delayHandler();
        this.#openRoom(next);
      } else void dialogs.showMessage(texts.appointmentRequiredMessage);
    } catch (error) {
      void dialogs.showMessage(error);
    } finally {
      app.hideLoading();
    }
  }

  /** of the nearest appointment */
  prepareAptData(): RoomAppointment | undefined {
    const { reports, user } = this.services;
    try {
      const { profileTimezone } = user.customData as { profileTimezone?: string };
      const appointment = currentAppointment(this.threadViewModel.thread!.originalShare, profileTimezone);
      return appointment && this.threadViewModel.appointmentService.prepareAppointmentCard(appointment);
    } catch (error) {
      reports.trackError(error);
      return;
    }
  }

  /** Links lead to places in a conversation. */
  openSubView({ context, subView }: SubView): void {
    if (subView !== 'welcome_screen') return;
    const { appointmentService, thread } = this.threadViewModel;
    const id = context?.appointmentId;
    const appointment = thread?.originalShare.ordavioAppointments?.find(({ od_id }) => String(od_id) === String(id));
    void this.tryOpenRoom(appointment && appointmentService.prepareAppointmentCard(appointment), false);
  }

  onJoinVideoCall(): void {
    const call = this.findActiveCall(this.threadViewModel.threadMessages);
    this.services.navigation.goBack(1);
    if (call) callEntryOf(this.threadViewModel)?.joinVideoCall(call);
  }

  /** The doctor learns that somebody waits. What doesn't get through is sent again for as long as the patient does. */
  async notifyDoctor(isRetry = false): Promise<void> {
    const { dialogs, requests } = this.services;
    const { isPrivateChat, shareId } = this.threadViewModel.thread!;
    if (!isPrivateChat || !this.#isInRoom() || Date.now() - this.lastNotification < NOTICE_INTERVAL) return;
    clearTimeout(this.#retry);
    this.lastNotification = Date.now();
    try {
      await requests.postJSON('patientWaiting', { shareId });
      this.waitingRoomViewModel.showNotice(true);
    } catch (error) {
      this.lastNotification = 0;
      this.waitingRoomViewModel.showNotice(false);
      if (!isRetry) void dialogs.showMessage(error);
      if (!isRefused(error)) this.#retry = setTimeout(() => void this.notifyDoctor(true), RETRY_AFTER);
    }
  }

  #openRoom(appointment: RoomAppointment): void {
    const { threadMessages, thread } = this.threadViewModel;
    this.services.viewService.navigateToView(waitingRoomView, this.waitingRoomViewModel);
    const isCallActive = Boolean(this.findActiveCall(threadMessages));
    this.waitingRoomViewModel.setWaitingRoomData(appointment, isCallActive, thread!);
  }

  /** By the address, which is there before the view is drawn. */
  #isInRoom(): boolean {
    const { page, viewService } = this.services;
    return page.hash() === waitingRoomView.elementId && viewService.isBound(waitingRoomView);
  }
}
