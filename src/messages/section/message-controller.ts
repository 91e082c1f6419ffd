import { toRaw } from 'vue';
import { type DoctorRecord, personOf, type StoredShare } from '../../doctors';
import { texts } from '../../localization';
import { GrowingPause } from '../../shell/helpers/growing-pause';
import { untilAtRest, untilIdle, untilLineIsFree } from '../../shell/helpers/later';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import { goneElsewhere } from '../../shell/lifecycle/gone-elsewhere';
import type { SectionModules } from '../../shell/navigation/module-registry';
import type { PushPayload } from '../../shell/notifications/payloads';
import { isDenied } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { RawService } from '../../toolkit';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { MessageDataService } from '../data/message-data-service';
import { PlatformDoctorsService } from '../data/platform-doctors-service';
import { MessagesViewModel } from '../list/messages-view-model';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadRecord } from '../model/thread-record';
import { caseDataOf, formOf } from '../new-message/case-data';
import type { NewMessageContext, Recipient } from '../new-message/new-message-context';
import { checkIsGroupChat } from '../rules/group-chat';
import type { MessageData } from '../rules/new-message-body';
import { consultationHelpView, messagesView, NewMessageViews, threadView } from '../views';
import type { MessageEvents } from './message-events';
import { MessageNotices } from './message-notices';
import { MessageSender } from './message-sender';
import { OpenThread } from './open-thread';
import { ThreadReader } from './thread-reader';

/** what opening a conversation takes */
type ThreadModel = typeof import('../conversation/patient-thread-view-model');

/** messages that are drawn in the first frame */
const FILLS_SCREEN = 15;

/** Runs the section: opens its list and its conversations, and keeps them up to date. Others do the rest. */
export class MessageController extends RawService<MessageEvents> {
  messagesViewModel?: MessagesViewModel;
  readonly platformDoctors: PlatformDoctorsService;
  readonly #openThread: OpenThread;
  readonly #reader: ThreadReader;
  readonly #sender: MessageSender;
  readonly #notices: MessageNotices;
  /** before a list that couldn't be read is read again */
  readonly #pause = new GrowingPause();
  #isFollowing = false;
  #model?: ThreadModel;
  #flow?: import('./new-message-flow').NewMessageFlow;
  /** whether somebody still waits for the first step to a new conversation */
  #isAwaited?: () => boolean;

  constructor(
    protected readonly services: Services,
    readonly messageService: MessageDataService,
  ) {
    super();
    this.platformDoctors = new PlatformDoctorsService(services);
    this.#openThread = new OpenThread(services, messageService);
    this.#reader = new ThreadReader(services, messageService);
    this.#sender = new MessageSender(services, messageService, this.#reader, this.#openThread, (sentFrom) =>
      this.trigger('messageSent', { ...sentFrom }),
    );
    this.#notices = new MessageNotices(services, messageService, this.#reader, this.#openThread, (notice) =>
      this.trigger('beforeNewMessagePopup', notice),
    );
    services.appState.bind('unheard', () => {
      const open = this.getThreadViewModel();
      if (open?.isFollowed()) void this.#reader.read(open, { isRetry: true });
    });
    messageService.bind('threadsChanged', ({ item, oldItem }) => {
      this.messagesViewModel?.refreshThreads(item, oldItem);
      if (item?.unreadMessages !== oldItem?.unreadMessages) this.#showUnread();
    });
  }

  /** for scripts of editions */
  get moduleEvents(): this {
    return this;
  }

  triggerMessagesEvent<Name extends keyof MessageEvents>(name: Name, data: MessageEvents[Name]): void {
    this.trigger(name, data);
  }

  /** Scripts of editions get a conversation that is being opened, with all that features bring to it. What they put in
   *  place of a function stays. */
  announceThread(viewModel: PatientThreadViewModel): void {
    this.trigger('threadViewModelCreated', { threadViewModel: viewModel });
    WhiteLabelEventEmitter.Get().trigger('messages.threadViewRender', { viewModel });
    this.trigger('threadViewCreated', { threadViewModel: viewModel });
  }

  /** The open conversation, also when it lies under another tab. */
  getThreadViewModel(): PatientThreadViewModel | undefined {
    return this.#openThread.viewModel;
  }

  /** The list is made once, and keeps its place. */
  navigateMessages(): void {
    const { services } = this;
    if (services.viewService.tryNavigateToView(messagesView)) return;
    const list = this.createList();
    this.messagesViewModel = list;
    list.bind('threadSelected', ({ thread }) => void this.openThread(thread));
    list.bind('readAgain', () => void this.#readAgain());
    list.bind('sendCase', () => void services.moduleService.getModuleByName('messages')?.startSendCase());
    services.viewService.navigateToView(messagesView, list);
    void this.loadThreads();
  }

  async loadThreads(): Promise<ThreadRecord[]> {
    this.#followOthers();
    const threads = await this.messageService.getAllThreads();
    this.#showUnread();
    const { isBehind, problem } = this.messageService.threadService;
    this.messagesViewModel?.loadThreads(threads, problem);
    if (isBehind) void this.#pause.wait().then(() => this.#readAgain());
    else {
      this.#pause.reset();
      this.#notices.takeMissed(threads);
    }
    // The first conversation should open as quickly as the others.
    void untilLineIsFree()
      .then(untilAtRest)
      .then(() => this.fetchConversation().catch(() => {}));
    return threads;
  }

  #followOthers(): void {
    if (this.#isFollowing) return;
    this.#isFollowing = true;
    const { activeProfileService, doctorService, reports } = this.services;
    const readAgain = () => void this.refresh(true).catch((error) => reports.trackError(error));
    // A doctor who has accepted the patient can be written to; with one who was removed the conversation is gone.
    doctorService.bind('sourceDoctorsChanged', readAgain);
    activeProfileService.bind('familyChanged', readAgain);
  }

  #readAgain(): Promise<ThreadRecord[]> {
    this.messageService.invalidateThreads();
    return this.loadThreads();
  }

  /** Reads the list again if the server has a newer one, and what is new in the open conversation. */
  async refresh(force = false): Promise<void> {
    void this.messagesViewModel?.readSettings();
    const isValid = !force && this.messageService.isDataValid();
    if (!isValid) {
      this.messageService.invalidateThreads();
      await this.loadThreads();
    }
    const open = this.getThreadViewModel();
    if (!open || (isValid && !open.isBehind)) return;
    // Whatever is read counts as seen. So it waits until the conversation is shown again.
    if (open.isFollowed()) await this.#reader.read(open);
    else open.isBehind = true;
  }

  async openNewThread(share: StoredShare): Promise<void> {
    await this.openThread(this.messageService.addDbThread(share));
  }

  async openThreadView(shareId: string): Promise<void> {
    await this.openThread(await this.findThread(shareId));
  }

  /** Rejects with what the patient may read. */
  findThread(shareId: string): Promise<ThreadRecord> {
    return this.messageService.findOrOpenThread({ shareId }).catch(async (error) => {
      if (!isDenied(error)) throw error;
      // The link of a mail may be for somebody else who signs in here.
      throw (await goneElsewhere(error, () => false, this.services, texts.threadIsNotHere)) ?? error;
    });
  }

  /** Shows what the device has at once, then what the server has. */
  async openThread(thread: ThreadRecord): Promise<void> {
    const { navigation, sectionService, viewService } = this.services;
    // What was opened from a conversation leads back to it, so another one takes its place only after that is closed.
    const above = sectionService.getOpenViews().indexOf(threadView.elementId);
    if (above > 0) {
      if (viewService.holdSection(() => void this.openThread(thread), above)) return;
      await navigation.goBackAndWait(above);
    }
    const open = thread.threadKey ? this.#openThread.of(thread) : undefined;
    if (open) {
      // It keeps what is being written or recorded in it.
      viewService.navigateToView(threadView, open);
      open.newMessageBalloonClick();
      await this.#reader.read(open);
      return;
    }
    // Notices lead here from another conversation, and on a wide screen the list stands beside it.
    if (viewService.holdLeaving(threadView, () => void this.openThread(thread))) return;
    if (this.#model) {
      const viewModel = this.#startThread(this.#model, thread);
      viewService.navigateToView(threadView, viewModel);
      // Its screen is drawn after that, and begins with the messages that the device has.
      void this.#fillThread(viewModel, thread);
    } else {
      const starting = this.fetchConversation().then((model) => {
        const viewModel = this.#startThread(model, thread);
        void this.#fillThread(viewModel, thread);
        return viewModel;
      });
      viewService.navigateToView(threadView, () => starting);
      // The view says what went wrong.
      await starting.catch(() => {});
    }
  }

  /** Leads to a conversation with `recipient`; without one the patient chooses. */
  startNewMessage(context: NewMessageContext): Promise<void> {
    return this.#startNewMessage(async () => context);
  }

  /** Asks for whom of the family it is, too. */
  async navigateToNewMessage(
    otherRecipient?: Recipient,
    additionalData: Partial<NewMessageContext> = {},
  ): Promise<void> {
    await this.#startNewMessage(async () => {
      const hasFamilyMembers = await this.services.profileService.hasFamilyMembers();
      return { otherRecipient, hasFamilyMembers, ...additionalData };
    });
  }

  /** A second press, while the first still reads, would ask anew over the question that is open by then. Whoever has left
   *  meanwhile may begin elsewhere. */
  async #startNewMessage(read: () => Promise<NewMessageContext>): Promise<void> {
    if (this.#isAwaited?.()) return;
    // Nobody may be asked for whom it is: then it is about the person whose records or conversation led here.
    const { activeProfileService, dialogs, navigation, viewService } = this.services;
    const isHere = viewService.rememberView();
    this.#isAwaited = isHere;
    const childId = activeProfileService.isMainProfileActive() ? undefined : activeProfileService.getId()!;
    try {
      const needed = Promise.all([read(), import('./new-message-flow')]);
      const [context, { NewMessageFlow }] = await navigation.guardSlowOpening(needed);
      if (!isHere()) return;
      context.childId ??= childId;
      this.#flow ??= new NewMessageFlow(this.services, this);
      await this.#flow.start(context, isHere);
    } catch (error) {
      if (isHere()) void dialogs.showMessage(error);
    } finally {
      if (this.#isAwaited === isHere) this.#isAwaited = undefined;
    }
  }

  /** Answers "What does a consultation include and why do I have to pay?". */
  openConsultationHelp(): void {
    this.services.viewService.navigateToView(consultationHelpView, {});
  }

  /** The plan is for whom of the family the doctor is connected, and the steps say so. */
  subscribeDoctor(doctor: DoctorRecord): Promise<void> {
    if (doctor.shareId) this.services.activeProfileService.show(personOf(doctor.originalShare, this.services));
    return this.startNewMessage({ otherRecipient: doctor, startSubscriptionWizard: true });
  }

  /** For how long questions after a consultation with this doctor cost nothing. */
  async showDoctorFollowupPeriodHelp(doctor: DoctorRecord): Promise<void> {
    const { FollowupHelpViewModel } = await import('../new-message/pay/followup-help-view-model');
    const help = new FollowupHelpViewModel(this.services);
    help.showForDoctor(doctor);
    this.services.viewService.navigateToView(NewMessageViews.doctorFollowupHelp, help);
  }

  /** Opens what lies in the open conversation, such as the waiting room of an appointment. */
  openThreadSubView(subView: string, context: { appointmentId: string } = { appointmentId: '' }): void {
    this.getThreadViewModel()?.openSubView({ subView, context });
  }

  openFindDoctor(...search: Parameters<SectionModules['search']['openFindDoctor']>): void {
    this.services.moduleService.getModuleByName('search')?.openFindDoctor(...search);
  }

  /** Sends what was written on the way to a new conversation. */
  sendNewMessage(context: NewMessageContext): Promise<ThreadMessage> {
    const { caseTransaction, email, images, isPaymentOrder, messageText, otherRecipient } = context;
    const otherParticipant = otherRecipient as MessageData['otherParticipant'];
    const payment = { caseTransaction, email, isPaymentOrder };
    return this.#sender.send(
      { otherParticipant, messageText, images, caseData: caseDataOf(context), form: formOf(context), ...payment },
      { sentFromNewMessage: true },
      true,
    );
  }

  /** Reads a conversation again if it is open. */
  async refreshThreadView(shareId: string, { forceRefreshThread = false } = {}): Promise<void> {
    const open = this.#openThread.of({ shareId });
    if (open) await this.#reader.read(open);
    else if (forceRefreshThread) await this.messageService.refreshThread(shareId);
  }

  /** Sends from the open conversation. Failures are the caller's. `isShown`: the conversation itself says that a message
   *  is on its way, and nothing has to wait for it. */
  sendMessage(data: MessageData, { isShown = false } = {}): Promise<ThreadMessage> {
    return this.#sender.sendFromThread(data, isShown);
  }

  /** Sends into a conversation that may not be open. Failures are the caller's. */
  async sendMessageExternal(
    otherParticipant: MessageData['otherParticipant'],
    data: Omit<MessageData, 'otherParticipant'>,
  ) {
    await this.#sender.send({ ...data, otherParticipant }, {});
    await this.refreshThreadView(otherParticipant.shareId!);
  }

  /** Changes a stored message here first. Answers whether the service was told. */
  updateThreadMessage(...change: Parameters<MessageSender['change']>): Promise<boolean> {
    return this.#sender.change(...change);
  }

  processPendingMessage(payload: PushPayload): Promise<void> {
    return this.#notices.take(payload);
  }

  /** The code of conversations, and what features bring to them. */
  async fetchConversation(): Promise<ThreadModel> {
    const [model] = await Promise.all([
      import('../conversation/patient-thread-view-model'),
      threadView.screen(),
      this.services.threadExtensions.load(),
    ]);
    this.#model = model;
    return model;
  }

  #startThread({ PatientThreadViewModel }: ThreadModel, thread: ThreadRecord): PatientThreadViewModel {
    const viewModel = this.createThread(PatientThreadViewModel);
    viewModel.setMessageService(this.messageService);
    viewModel.setMessageController(this);
    this.bindThread(viewModel);
    void viewModel.initialize();
    viewModel.setThread(thread);
    return viewModel;
  }

  /** Editions have a factory for these. */
  createList(): MessagesViewModel {
    return new MessagesViewModel(this.services);
  }

  createThread(Model: ThreadModel['PatientThreadViewModel']): PatientThreadViewModel {
    return new Model(this.services);
  }

  async #fillThread(viewModel: PatientThreadViewModel, thread: ThreadRecord): Promise<void> {
    const cached = this.messageService.getCachedThreadMessages(thread);
    if (cached?.length) {
      viewModel.readUntil = this.messageService.getCacheDate(thread);
      // What fills the screen is seen first.
      viewModel.loadMessages(cached, { atOnce: FILLS_SCREEN });
      await untilIdle();
      viewModel.loadRest();
      if (viewModel.isInFront()) this.messageService.markSeen(thread, viewModel.readUntil);
    }
    await this.#reader.read(viewModel);
  }

  /** What the user asks for in a conversation. */
  protected bindThread(viewModel: PatientThreadViewModel): void {
    const { moduleService } = this.services;
    viewModel.bind('newMessageSend', (data) => {
      data.sending = this.#sender.sendTyped(viewModel, data);
    });
    viewModel.bind('viewShown', () => {
      if (viewModel.isBehind) void this.#reader.read(viewModel);
    });
    viewModel.bind('otherParticipantInfo', ({ otherParticipant }) => {
      // Groups have a screen of their own.
      if (!checkIsGroupChat(otherParticipant.originalDbThread, this.services.user.id))
        moduleService.getModuleByName('messages')?.showOtherRecipientInfo(toRaw(otherParticipant));
    });
    viewModel.bind('openCasePayment', ({ thread }) => this.services.casePayments.payWaiting(thread.originalShare));
    viewModel.bind('openConsultationHelp', () => this.openConsultationHelp());
    viewModel.bind(
      'continuePrepayment',
      ({ thread }) =>
        void this.startNewMessage({ otherRecipient: thread.otherParticipant, startPayDoctorWizard: true }),
    );
    viewModel.bind('subscribeDoctorSelected', ({ doctor }) => void this.subscribeDoctor(doctor));
    viewModel.bind('openImage', ({ image }) => void moduleService.getModuleByName('profile')?.openImage(image));
  }

  #showUnread(): void {
    const module = this.services.moduleService.getModuleByName('messages');
    module?.displayUnreadMessages(this.messageService.getUnreadCount());
  }
}
