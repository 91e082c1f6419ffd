import { isCallStart } from '../../calls';
import { calendar, texts } from '../../localization';
import { Backoff } from '../../shell/helpers/backoff';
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

/** Minimum time in milliseconds between two notifications to the doctor. */
const NOTICE_INTERVAL = 30_000;
const CALL_VIEW = 'videoCall';

type Joined = Pick<AppointmentCard, 'od_id'>;

/** Press on a button in a clinic's template. */
interface CardClick {
  data?: { aptData?: Joined };
}

interface SubView {
  subView: string;
  context?: { appointmentId?: string | number };
}

interface Members {
  subViews: { welcomeScreen: string };
  /** Opens a view that belongs to the conversation. So far, only the waiting room can be opened in this way. Called
   *  when the patient opens a link that leads there. */
  openSubView(place: SubView): void;
  onStartVideoCall(click?: CardClick): void;
  onStartAudioCall(click?: CardClick): void;
}

declare module '../conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {
    waitingRoomService: WaitingRoomService;
  }
}

/** Opens the running call of a conversation. If there is none, opens the waiting room of the next appointment. */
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
  /** Backoff before a failed notification to the doctor is sent again. */
  readonly #pause = new Backoff();

  constructor(
    readonly threadViewModel: PatientThreadViewModel,
    private readonly services: Services,
  ) {
    this.waitingRoomViewModel.bind('roomOpened', () => void this.notifyDoctor());
    this.waitingRoomViewModel.bind('joinVideoCall', () => this.onJoinVideoCall());
    this.#endNotices = threadViewModel.getMessageController().bind('beforeNewMessagePopup', (notice) => {
      const isCall = notice.messagesData?.appendedMessages.some(({ allowJoinCall }) => allowJoinCall);
      // The waiting room and the view of a call already show that somebody is calling.
      if (isCall && (this.#isInRoom() || services.viewService.getCurrentViewId() === CALL_VIEW))
        notice.cancelPopup = true;
    });
  }

  dispose(): void {
    this.#endNotices();
    this.#unfollowTime?.();
    this.#pause.stop();
  }

  /** Returns true if new messages must be loaded, because they may say that a call begins or ends. */
  followsMessages(): boolean {
    return this.#isInRoom() || Boolean(callEntryOf(this.threadViewModel)?.isInCall);
  }

  /** Updates the waiting room, because the appointment may have been moved or cancelled. */
  onThread(): void {
    this.#renew();
  }

  /** Updates the waiting room, because a new message may begin or end a call. */
  afterNew(): void {
    this.#renew();
  }

  findActiveCall(cards: PreparedMessage[] = []): PreparedMessage | undefined {
    return cards.findLast(({ allowJoinCall, originalMessage }) => allowJoinCall && isCallStart(originalMessage));
  }

  /** Opens the waiting room of `appointment`, or of the next appointment if none is given. If `directJoinCall` is true
   *  and a call is running, joins the call instead. */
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
      // Without a video appointment, a message explains that one is required.
      else if (!next)
        void dialogs.showMessage(`${texts.onlineConsultationHeader}: ${texts.appointmentRequiredMessage}`);
      else if (call || canJoin(next)) {
        await navigation.delayHandler();
        this.#openRoom(next);
      } else {
        // Scrolls to the appointment's card. The card says if the appointment is over or cancelled, and has the button
        // to pay.
        void appointmentService.showCard(next);
        if (next.needsPay && !isOff(next)) void dialogs.showMessage(texts.videoPaymentAlert);
      }
    } catch (error) {
      void dialogs.showMessage(error);
    } finally {
      app.hideLoading();
    }
  }

  /** Returns the card of the next video appointment. */
  prepareAptData(): AppointmentCard | undefined {
    return this.threadViewModel.appointmentService.nextCall();
  }

  /** Called when the user has opened a link that leads to the waiting room of an appointment. */
  openSubView({ context, subView }: SubView): void {
    if (subView !== this.members.subViews.welcomeScreen) return;
    const od_id = String(context?.appointmentId ?? '');
    // `false`: if the call is already running, the waiting room is opened all the same, and the user can join the call
    // from there.
    void this.tryOpenRoom(this.threadViewModel.appointmentService.latestCard({ od_id }), false);
  }

  onJoinVideoCall(): void {
    const call = this.findActiveCall(this.threadViewModel.threadMessages);
    this.services.navigation.goBack(1);
    if (call) callEntryOf(this.threadViewModel)?.joinVideoCall(call);
  }

  /** Tells the doctor that the patient is waiting. If the request fails, it is repeated as long as the patient
   *  waits. */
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
    // `#renew` notifies the doctor only if `isRoomOpen` changes from false to true. Without this reset, the doctor
    // wouldn't be notified when the patient comes back.
    Object.assign(room, { appointment, isNoticeLost: false, isRoomOpen: false });
    this.#renew();
  }

  /** Updates the waiting room, which depends on the latest record of the appointment, on calls in the conversation, and
   *  on the time. */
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

  /** Loads the conversation again, because the appointment may have been moved while the device was asleep. `setThread`
   *  then updates the waiting room too, because it calls `onThread`. */
  async #readAgain(): Promise<void> {
    const { services, threadViewModel } = this;
    const { messageService } = services.messageController;
    await messageService.refreshThread(threadViewModel.thread!.shareId!).then(
      (thread) => threadViewModel.isInitialized() && threadViewModel.setThread(thread),
      // If loading fails, the waiting room uses the data that is already there.
      () => this.#renew(),
    );
  }

  /** Returns whether the waiting room is the front view. `isBound` alone isn't enough, because it also returns true
   *  while another view covers the waiting room. */
  #isInRoom(): boolean {
    const { page, viewService } = this.services;
    return page.hash() === waitingRoomView.elementId && viewService.isBound(waitingRoomView);
  }
}

/** Returns whether the patient can join the appointment's call. Visits have no call, and the calls of unpaid, cancelled
 *  and past appointments can't be joined. */
const canJoin = (card: AppointmentCard): boolean => card.callBtnVisible && !isOff(card);
