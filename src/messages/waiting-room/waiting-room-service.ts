import { isCallStart } from '../../calls';
import { calendar, texts } from '../../localization';
import { GrowingPause } from '../../shell/helpers/growing-pause';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import { serviceNow } from '../../shell/requests/service-clock';
import type { Services } from '../../shell/services';
import type { AppointmentCard } from '../appointments/appointment-card';
import { durationOf } from '../appointments/appointment-times';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadPart } from '../model/thread-part';
import { callEntryOf, canMakeCalls } from './call-entry';
import { waitingRoomView } from './view';
import { isOff, OPENS_AHEAD, WaitingRoomViewModel } from './waiting-room-view-model';

/** milliseconds between two notices to the doctor */
const NOTICE_INTERVAL = 30_000;
const CALL_VIEW = 'videoCall';

type Joined = Pick<AppointmentCard, 'od_id'>;

/** a press in a template of an edition */
interface CardClick {
  data?: { aptData?: Joined };
}

interface SubView {
  subView: string;
  context?: { appointmentId?: string | number };
}

interface Members {
  subViews: { welcomeScreen: string };
  /** For links that lead further than into the conversation. */
  openSubView(place: SubView): void;
  onStartVideoCall(click?: CardClick): void;
  onStartAudioCall(click?: CardClick): void;
}

declare module '../conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {
    waitingRoomService: WaitingRoomService;
  }
}

/** Leads into the call that runs, or else into the room before the next appointment. */
export class WaitingRoomService implements ThreadPart {
  readonly waitingRoomViewModel = new WaitingRoomViewModel();
  readonly members: Members = {
    subViews: { welcomeScreen: 'welcome_screen' },
    openSubView: (place) => this.openSubView(place),
    onStartVideoCall: ({ data } = {}) => void this.tryOpenRoom(data?.aptData),
    onStartAudioCall: ({ data } = {}) => void this.tryOpenRoom(data?.aptData, true, true),
  };
  lastNotification = 0;
  readonly #endNotices: () => void;
  #unfollowTime?: () => void;
  /** before a notice that didn't get through is sent again */
  readonly #pause = new GrowingPause();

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
    this.#unfollowTime?.();
    this.#pause.stop();
  }

  /** Calls begin and end with a message. */
  followsMessages(): boolean {
    return this.#isInRoom() || Boolean(callEntryOf(this.threadViewModel)?.isInCall);
  }

  /** The appointment may have been moved or cancelled, and in another zone it has another hour. */
  onThread(): void {
    this.#renew();
  }

  /** A call may have begun or ended. */
  afterNew(): void {
    this.#renew();
  }

  findActiveCall(cards: PreparedMessage[] = []): PreparedMessage | undefined {
    return cards.findLast(({ allowJoinCall, originalMessage }) => allowJoinCall && isCallStart(originalMessage));
  }

  /** Without an appointment the next one counts. `directJoinCall`: a call that runs is joined at once. */
  async tryOpenRoom(appointment?: Joined, directJoinCall = true, isAudio = false): Promise<void> {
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
      const { appointmentService, threadMessages } = this.threadViewModel;
      const call = this.findActiveCall(threadMessages);
      const next = appointment ? appointmentService.latestCard(appointment) : this.prepareAptData();
      if (directJoinCall && call) callEntryOf(this.threadViewModel)?.joinVideoCall(call, isAudio);
      // Whoever has booked a visit reads what else it takes.
      else if (!next)
        void dialogs.showMessage(`${texts.onlineConsultationHeader}: ${texts.appointmentRequiredMessage}`);
      else if (call || canJoin(next)) {
        await navigation.delayHandler();
        this.#openRoom(next);
      } else {
        // It says that it is over or cancelled, and has the button to pay.
        void appointmentService.showCard(next);
        if (next.needsPay && !isOff(next)) void dialogs.showMessage(texts.videoPaymentAlert);
      }
    } catch (error) {
      void dialogs.showMessage(error);
    } finally {
      app.hideLoading();
    }
  }

  /** of the nearest appointment */
  prepareAptData(): AppointmentCard | undefined {
    return this.threadViewModel.appointmentService.nextCall();
  }

  /** Links lead to places in a conversation. A call that is on already isn't joined without a question. */
  openSubView({ context, subView }: SubView): void {
    if (subView !== this.members.subViews.welcomeScreen) return;
    const od_id = String(context?.appointmentId ?? '');
    void this.tryOpenRoom(this.threadViewModel.appointmentService.latestCard({ od_id }), false);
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
    const isWaiting = this.waitingRoomViewModel.isRoomOpen && this.#isInRoom();
    if (!isPrivateChat || !isWaiting || Date.now() - this.lastNotification < NOTICE_INTERVAL) return;
    this.lastNotification = Date.now();
    try {
      await requests.postJSON('patientWaiting', { shareId });
      this.waitingRoomViewModel.isNoticeLost = false;
      this.#pause.reset();
    } catch (error) {
      this.lastNotification = 0;
      this.waitingRoomViewModel.isNoticeLost = true;
      if (!isRetry) void dialogs.showMessage(error);
      void this.#pause.wait().then(() => this.notifyDoctor(true));
    }
  }

  #openRoom(appointment: AppointmentCard): void {
    const room = this.waitingRoomViewModel;
    this.services.viewService.navigateToView(waitingRoomView, room);
    // The doctor hears of everyone who comes in, also of those who have left the room before.
    Object.assign(room, { appointment, isNoticeLost: false, isRoomOpen: false });
    this.#renew();
  }

  /** What the room says goes by the latest record of its appointment, by the calls in the conversation, and by the time. */
  #renew(): void {
    this.#unfollowTime?.();
    const { appointmentService, thread, threadMessages } = this.threadViewModel;
    const room = this.waitingRoomViewModel;
    const isThere = this.services.viewService.isBound(waitingRoomView);
    const appointment = isThere && room.appointment && appointmentService.latestCard(room.appointment);
    if (!appointment) return;
    room.setWaitingRoomData(appointment, Boolean(this.findActiveCall(threadMessages)), thread!);
    const start = appointment.startsAt.getTime();
    const next = [start - OPENS_AHEAD, start + durationOf(appointment)].find((moment) => moment > serviceNow());
    this.#unfollowTime = next ? calendar.at(next, () => void this.#readAgain()) : undefined;
  }

  /** A device that slept until now doesn't know yet whether the appointment was moved. */
  async #readAgain(): Promise<void> {
    const { services, threadViewModel } = this;
    const { messageService } = services.messageController;
    await messageService.refreshThread(threadViewModel.thread!.shareId!).then(
      (thread) => threadViewModel.isInitialized() && threadViewModel.setThread(thread),
      // What is known counts.
      () => this.#renew(),
    );
  }

  /** By the address, which is there before the view is drawn. */
  #isInRoom(): boolean {
    const { page, viewService } = this.services;
    return page.hash() === waitingRoomView.elementId && viewService.isBound(waitingRoomView);
  }
}

/** Visits, and what isn't paid yet, have no "Join". */
const canJoin = (card: AppointmentCard): boolean => card.callBtnVisible && !isOff(card);
