import { toRaw } from 'vue';
import { type DoctorRecord, personOf, type StoredShare } from '../../doctors';
import { texts } from '../../localization';
import { Backoff } from '../../shell/helpers/backoff';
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

/** Type of the module that is needed to open a conversation. The module itself is loaded later. */
type ThreadModel = typeof import('../conversation/patient-thread-view-model');

/** Number of messages that are drawn first when a conversation opens, enough to fill the screen. */
const FILLS_SCREEN = 15;

/** Controller of the messages section. Opens the list and the conversations, and keeps them up to date. Other classes
 *  load and send the messages. */
export class MessageController extends RawService<MessageEvents> {
  messagesViewModel?: MessagesViewModel;
  readonly platformDoctors: PlatformDoctorsService;
  readonly #openThread: OpenThread;
  readonly #reader: ThreadReader;
  readonly #sender: MessageSender;
  readonly #notices: MessageNotices;
  /** Backoff after the list couldn't be loaded. */
  readonly #pause = new Backoff();
  #isFollowing = false;
  #model?: ThreadModel;
  #flow?: import('./new-message-flow').NewMessageFlow;
  /** Returns whether the user still waits for the first step of a new conversation. */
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

  /** A clinic's scripts use this name to listen to the controller's events. */
  get moduleEvents(): this {
    return this;
  }

  triggerMessagesEvent<Name extends keyof MessageEvents>(name: Name, data: MessageEvents[Name]): void {
    this.trigger(name, data);
  }

  /** Passes a new conversation to a clinic's scripts, which can replace its functions. Called after features have added
   *  their parts. */
  announceThread(viewModel: PatientThreadViewModel): void {
    this.trigger('threadViewModelCreated', { threadViewModel: viewModel });
    WhiteLabelEventEmitter.Get().trigger('messages.threadViewRender', { viewModel });
    this.trigger('threadViewCreated', { threadViewModel: viewModel });
  }

  /** Returns the open conversation, even if the user is in another section at the moment. */
  getThreadViewModel(): PatientThreadViewModel | undefined {
    return this.#openThread.viewModel;
  }

  /** Opens the list of conversations. The list is created only once, so that it keeps its scroll position. */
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
    // Prefetches the code of conversations, so that the first one opens as quickly as the others.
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
    // A conversation appears in the list when a doctor accepts the patient, and disappears when the doctor is removed.
    doctorService.bind('sourceDoctorsChanged', readAgain);
    // The list shows the patient's name in each row only if the user has family members.
    activeProfileService.bind('familyChanged', readAgain);
  }

  #readAgain(): Promise<ThreadRecord[]> {
    this.messageService.invalidateThreads();
    return this.loadThreads();
  }

  /** Updates the list and the open conversation. `force` reloads them even if they seem up to date. */
  async refresh(force = false): Promise<void> {
    void this.messagesViewModel?.readSettings();
    const isValid = !force && this.messageService.isDataValid();
    if (!isValid) {
      this.messageService.invalidateThreads();
      await this.loadThreads();
    }
    const open = this.getThreadViewModel();
    if (!open || (isValid && !open.isBehind)) return;
    // The service counts loaded messages as seen, so they are loaded only when the user can see the conversation.
    if (open.isFollowed()) await this.#reader.read(open);
    else open.isBehind = true;
  }

  async openNewThread(share: StoredShare): Promise<void> {
    await this.openThread(this.messageService.addDbThread(share));
  }

  async openThreadView(shareId: string): Promise<void> {
    await this.openThread(await this.findThread(shareId));
  }

  /** Resolves with a conversation. Rejects with an error that can be shown to the patient. */
  findThread(shareId: string): Promise<ThreadRecord> {
    return this.messageService.findOrOpenThread({ shareId }).catch(async (error) => {
      if (!isDenied(error)) throw error;
      throw (await goneElsewhere(error, () => false, this.services, texts.threadIsNotHere)) ?? error;
    });
  }

  /** Opens a conversation. It shows the cached messages immediately, and then loads the new ones. */
  async openThread(thread: ThreadRecord): Promise<void> {
    const { navigation, sectionService, viewService } = this.services;
    // Closes the views that were opened from the current conversation. "Back" in these views leads to that
    // conversation, which may be replaced by another one now.
    const above = sectionService.getOpenViews().indexOf(threadView.elementId);
    if (above > 0) {
      if (viewService.holdSection(() => void this.openThread(thread), above)) return;
      await navigation.goBackAndWait(above);
    }
    const open = thread.threadKey ? this.#openThread.of(thread) : undefined;
    if (open) {
      // A conversation that is already open is kept, because it may contain an unsent text or recording.
      viewService.navigateToView(threadView, open);
      open.newMessageBalloonClick();
      await this.#reader.read(open);
      return;
    }
    // Another conversation may be open, for example if the user has pressed a notification. That conversation can ask
    // the user before it is replaced.
    if (viewService.holdLeaving(threadView, () => void this.openThread(thread))) return;
    if (this.#model) {
      const viewModel = this.#startThread(this.#model, thread);
      viewService.navigateToView(threadView, viewModel);
      // `#fillThread` adds the cached messages before its first `await`. So the first frame that Vue draws already
      // contains them.
      void this.#fillThread(viewModel, thread);
    } else {
      const starting = this.fetchConversation().then((model) => {
        const viewModel = this.#startThread(model, thread);
        void this.#fillThread(viewModel, thread);
        return viewModel;
      });
      viewService.navigateToView(threadView, () => starting);
      // The view itself shows the error.
      await starting.catch(() => {});
    }
  }

  /** Starts a new conversation. If `context` has no `otherRecipient`, the patient chooses one. */
  startNewMessage(context: NewMessageContext): Promise<void> {
    return this.#startNewMessage(async () => context);
  }

  /** Starts a new conversation. In a family, the first step asks which member it is about. */
  async navigateToNewMessage(
    otherRecipient?: Recipient,
    additionalData: Partial<NewMessageContext> = {},
  ): Promise<void> {
    await this.#startNewMessage(async () => {
      const hasFamilyMembers = await this.services.profileService.hasFamilyMembers();
      return { otherRecipient, hasFamilyMembers, ...additionalData };
    });
  }

  async #startNewMessage(read: () => Promise<NewMessageContext>): Promise<void> {
    // A second press is ignored while the data for the first one is loading.
    if (this.#isAwaited?.()) return;
    // If no step asks which family member the message is about, it is about the person who was shown when the button
    // was pressed.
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

  /** Opens the help "What does a consultation include and why do I have to pay?". */
  openConsultationHelp(): void {
    this.services.viewService.navigateToView(consultationHelpView, {});
  }

  /** Opens the doctor's subscription plans. */
  subscribeDoctor(doctor: DoctorRecord): Promise<void> {
    // Switches to the person whose doctor this is, because the subscription is bought for the person who is shown.
    if (doctor.shareId) this.services.activeProfileService.show(personOf(doctor.originalShare, this.services));
    return this.startNewMessage({ otherRecipient: doctor, startSubscriptionWizard: true });
  }

  /** Shows for how many days further questions are free after a consultation with this doctor. */
  async showDoctorFollowupPeriodHelp(doctor: DoctorRecord): Promise<void> {
    const { FollowupHelpViewModel } = await import('../new-message/pay/followup-help-view-model');
    const help = new FollowupHelpViewModel(this.services);
    help.showForDoctor(doctor);
    this.services.viewService.navigateToView(NewMessageViews.doctorFollowupHelp, help);
  }

  /** Opens a view that belongs to the open conversation, such as the waiting room of an appointment. */
  openThreadSubView(subView: string, context: { appointmentId: string } = { appointmentId: '' }): void {
    this.getThreadViewModel()?.openSubView({ subView, context });
  }

  openFindDoctor(...search: Parameters<SectionModules['search']['openFindDoctor']>): void {
    this.services.moduleService.getModuleByName('search')?.openFindDoctor(...search);
  }

  /** Sends the message that was written in the steps of a new conversation. */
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

  /** Loads the new messages of a conversation if it is open. If it is closed and `forceRefreshThread` is true, only its
   *  record in the list is updated. */
  async refreshThreadView(shareId: string, { forceRefreshThread = false } = {}): Promise<void> {
    const open = this.#openThread.of({ shareId });
    if (open) await this.#reader.read(open);
    else if (forceRefreshThread) await this.messageService.refreshThread(shareId);
  }

  /** Sends a message of a conversation. Rejects if sending fails. Set `isShown` if the conversation on the screen shows
   *  the progress of sending, so that no loading indicator is shown over the whole page. */
  sendMessage(data: MessageData, { isShown = false } = {}): Promise<ThreadMessage> {
    return this.#sender.sendFromThread(data, isShown);
  }

  /** Sends a message, even if its conversation isn't open on the screen. Rejects if sending fails. */
  async sendMessageExternal(
    otherParticipant: MessageData['otherParticipant'],
    data: Omit<MessageData, 'otherParticipant'>,
  ) {
    await this.#sender.send({ ...data, otherParticipant }, {});
    await this.refreshThreadView(otherParticipant.shareId!);
  }

  /** Changes a stored message, first on the device and then on the service. Resolves with whether the service has
   *  stored the change. */
  updateThreadMessage(...change: Parameters<MessageSender['change']>): Promise<boolean> {
    return this.#sender.change(...change);
  }

  processPendingMessage(payload: PushPayload): Promise<void> {
    return this.#notices.take(payload);
  }

  /** Loads the code of conversations, and everything that features add to them. */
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

  /** Creates the view model of the list of conversations. This is a function of its own, and so is `createThread`,
   *  because `publishForScripts` replaces both. The replacements let a clinic's scripts create these view models. */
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
      // Draws only as many messages as fill the screen. `loadRest` adds the others as soon as the browser is idle.
      viewModel.loadMessages(cached, { atOnce: FILLS_SCREEN });
      await untilIdle();
      viewModel.loadRest();
      if (viewModel.isInFront()) this.messageService.markSeen(thread, viewModel.readUntil);
    }
    await this.#reader.read(viewModel);
  }

  /** Handles the events of an open conversation. */
  protected bindThread(viewModel: PatientThreadViewModel): void {
    const { moduleService } = this.services;
    viewModel.bind('newMessageSend', (data) => {
      data.sending = this.#sender.sendTyped(viewModel, data);
    });
    viewModel.bind('viewShown', () => {
      if (viewModel.isBehind) void this.#reader.read(viewModel);
    });
    viewModel.bind('otherParticipantInfo', ({ otherParticipant }) => {
      // For a group, `GroupChats` listens to the same event, and opens the screen with the members.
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
