import type { CompletedMedicalForm } from '../../assistant';
import { acceptVideoCallMessage, closeEndedCall } from '../../calls';
import { config } from '../../config';
import type { DoctorRecord } from '../../doctors';
import type { ImageRecord } from '../../documents';
import type { Condition } from '../../records';
import type { SectionModule } from '../../shell/navigation/module-service';
import type { PushPayload } from '../../shell/notifications/payloads';
import type { Services } from '../../shell/services';
import { attachImageView } from '../attachments/views';
import { attachAudioHelpView } from '../audio/help/view';
import type { ChosenDoctor } from '../choose-doctor/choose-doctor-view-model';
import { chooseDoctorView } from '../choose-doctor/view';
import { chatInfoView } from '../groups/views';
import { messagesHelpView, ourDoctorsView, sendCaseHelpView } from '../help/views';
import type { DoctorLinks } from '../links/doctor-links';
import type { NewMessageSteps } from '../model/new-message-steps';
import type { NewMessageContext } from '../new-message/new-message-context';
import { consultationHelpView, followupsView, messagesView, NewMessageViews, threadView } from '../views';
import { waitingRoomView } from '../waiting-room/view';
import type { CaseEntries } from './case-entries';
import type { MessageController } from './message-controller';
import type { MessageEvents } from './message-events';
import type { ModuleNames } from './module-names';

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    messages: MessagesModule;
  }
}

/** Members that are added when the section's services are loaded. */
export interface MessagesModule extends ModuleNames {}

/** Module of the section "messages". It is loaded at the start of the application, and loads everything else when it is
 *  needed. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the other members are added with the section's services
export class MessagesModule implements SectionModule {
  readonly features = ['messages'];

  constructor(
    private readonly services: Services,
    readonly factory: NewMessageSteps,
  ) {
    services.viewService.registerViews([
      messagesView,
      threadView,
      followupsView,
      consultationHelpView,
      messagesHelpView,
      sendCaseHelpView,
      ourDoctorsView,
      attachImageView,
      chatInfoView,
      waitingRoomView,
      attachAudioHelpView,
      chooseDoctorView,
      ...Object.values(NewMessageViews),
    ]);
  }

  /** Other features and a clinic's scripts access the controller through this module. */
  get messageController(): MessageController {
    return this.services.messageController;
  }

  get groupChatManage(): Services['groupChatManage'] {
    return this.services.groupChatManage;
  }

  /** Service that runs questionnaires outside of conversations, for example for care protocols. It exists only after
   *  the services of the assistant were loaded. */
  get standaloneMedicalFormService(): Services['standaloneMedicalFormService'] {
    return this.services.standaloneMedicalFormService;
  }

  getMessageController(): MessageController {
    return this.messageController;
  }

  askAhead(): void {
    const services: object = this.services;
    if ('shareService' in services) return;
    // Errors are ignored, because the section sends the same request again and handles its errors.
    this.services.shareList.getItems().catch(() => {});
  }

  prepareDefaultView(done: () => void): void {
    this.messageController.navigateMessages();
    done();
  }

  refresh(): void {
    void this.checkForNewMessages();
  }

  /** Loads new messages. Called after the start, and each time the application returns to the foreground. */
  async checkForNewMessages(): Promise<void> {
    const { featureParts, reports } = this.services;
    try {
      await featureParts.ready('messages');
      const { messageController: controller } = this;
      controller.messagesViewModel?.showLoadingThreads();
      try {
        await controller.refresh();
      } finally {
        controller.messagesViewModel?.showLoadingThreads(false);
      }
    } catch (error) {
      reports.trackError(`Error message controller refresh: ${error}`);
    }
  }

  async processPendingMessage(payload: PushPayload): Promise<void> {
    await this.services.featureParts.ready('messages');
    const isCallEnd = await closeEndedCall(payload, this.services);
    // The end of a call isn't announced, because the notification would look like another call.
    await this.messageController.processPendingMessage(isCallEnd ? { ...payload, disableInAppPopup: true } : payload);
    if (payload.acceptVideoCall) await this.processVideoCallMessage(payload);
  }

  processVideoCallMessage(payload: PushPayload): Promise<void> {
    return acceptVideoCallMessage(payload, this.services);
  }

  bindEvent<Name extends keyof MessageEvents>(name: Name, handler: (record: MessageEvents[Name]) => void): () => void {
    return this.messageController.bind(name, handler);
  }

  triggerGlobalMessagesEvent<Name extends keyof MessageEvents>(name: Name, data: MessageEvents[Name]): void {
    this.messageController.triggerMessagesEvent(name, data);
  }

  getThreadViewModel(): ReturnType<MessageController['getThreadViewModel']> {
    return this.messageController.getThreadViewModel();
  }

  /** Returns whether the user already sees this conversation. It then isn't opened again, and keeps its unsent text or
   *  recording. */
  isThreadShown(shareId?: string): boolean {
    const { viewService } = this.services;
    if (!shareId || viewService.getCurrentViewId() !== threadView.viewId) return false;
    return viewService.getViewModel(threadView)?.thread?.originalShare._id === shareId;
  }

  /** Returns whether a conversation can open without interrupting the user. */
  hasRoom(): boolean {
    const { sectionService, viewService } = this.services;
    // The list begins with the view that was opened last. Its last entry is the section's start view, for example the
    // list of conversations. That one is always open, even if the user isn't busy, so it isn't checked.
    const opened = sectionService.getOpenViews().slice(0, -1);
    return opened.every((view) => view === threadView.elementId) && !viewService.holdsEntries();
  }

  async openThreadView(shareId: string): Promise<void> {
    await this.services.featureParts.ready('messages');
    await this.messageController.openThreadView(shareId);
  }

  async refreshThreadView(shareId: string): Promise<void> {
    await this.services.featureParts.ready('messages');
    await this.messageController.refreshThreadView(shareId);
  }

  /** Handles the result of a payment. The bank's result page, which runs in another window, calls this function. */
  async onPaymentRedirect(response: string, _provider: string, result?: object): Promise<void> {
    await this.services.featureParts.ready('payments');
    await this.services.boricaPayments.onPaymentResponseWeb(response, result);
  }

  /** Starts a payment. Doesn't wait if the code is already loaded, because browsers let a page open a window only in
   *  direct response to a press. */
  async startPayment(...payment: Parameters<Services['paymentService']['startPayment']>): Promise<void> {
    const services: object = this.services;
    if (!('paymentService' in services)) await this.services.featureParts.ready('payments');
    await this.services.paymentService.startPayment(...payment);
  }

  /** Has the same effect as a press on "Send" in the open conversation. A clinic's scripts call it. */
  sendCurrentMessage(): void {
    this.getThreadViewModel()?.onSend({ preventDefault() {} });
  }

  /** Starts a new conversation with a doctor, including the steps for questions, help and payment. */
  async openConversation(
    doctor: DoctorRecord,
    { additionalData }: { additionalData?: Partial<NewMessageContext> } = {},
  ): Promise<void> {
    await this.#goOn(this.services.featureParts.ready('messages'), () =>
      this.messageController.navigateToNewMessage(doctor, additionalData),
    );
  }

  /** Opens the subscription plans of a doctor. */
  async subscribeDoctor(doctor: DoctorRecord): Promise<void> {
    await this.#goOn(this.services.featureParts.ready('messages'), () =>
      this.messageController.subscribeDoctor(doctor),
    );
  }

  /** Opens the screen that explains conversations. */
  async openMessagesHelp(): Promise<void> {
    await this.#goOn(this.#entries(), (entries) => entries.openMessagesHelp());
  }

  /** Opens the screen from which the patient can send a case to the service's own doctors. */
  async startSendCase(): Promise<void> {
    await this.#goOn(this.#entries(), (entries) => entries.startSendCase());
  }

  async askVemoraDoctor(): Promise<void> {
    await this.#goOn(this.#entries(), (entries) => entries.askVemoraDoctor());
  }

  /** Starts a question about a document. */
  async askForImage(image: ImageRecord): Promise<void> {
    await this.#goOn(this.#entries(), (entries) => entries.askForImage(image));
  }

  /** Shows a questionnaire with the patient's answers. */
  async openFilledForm(form: CompletedMedicalForm): Promise<void> {
    await this.services.featureParts.ready('assistant');
    this.services.medicalFormResultService.showFilledForm(form);
  }

  /** Lets the patient choose one of their doctors. The caller closes the screen in `callback`. */
  async selectDoctorView(callback: (doctor: ChosenDoctor) => void): Promise<void> {
    await this.#goOn(this.#entries(), (entries) => entries.selectDoctor(callback));
  }

  /** Handles the requests that `AppRequests` has stored, such as a link that opened the application before it was
   *  ready. */
  tryPreloadViews(): Promise<void> {
    return this.services.appRequests.handleWaiting();
  }

  /** Opens the conversation with the doctor. If there is none, opens the doctor's page, or with `startMessage` a new
   *  conversation. */
  async loadDoctorByCode(code: string, startMessage = false): Promise<DoctorRecord | undefined> {
    return (await this.#links()).loadDoctorByCode(code, { startMessage });
  }

  /** Opens the conversation that contains this appointment of the booking platform. */
  async openShareByAppointmentId(appointmentId: string, subView?: string): Promise<void> {
    await (await this.#links()).openShareByAppointmentId(appointmentId, subView);
  }

  /** Opens the list of the patient's favourite doctors on the booking platform. */
  openFavDoctors(): void {
    this.services.moduleService.getModuleByName('calendars')?.openFavorites();
  }

  /** Opens the symptom checker. `condition` is the illness that the patient wants to check, if any. */
  navigateToBot(condition?: Condition): void {
    this.services.symptomChecker.open(condition);
  }

  /** Starts a question after the symptom checker. The first step asks which family member the question is about,
   *  because the symptom checker doesn't know that. */
  async askDoctorFromAi(): Promise<void> {
    await this.#goOn(this.#entries(), (entries) => entries.askForAnybody());
  }

  async askDoctorFromCondition(): Promise<void> {
    await this.#goOn(this.#entries(), (entries) => entries.ask());
  }

  openWhatsNext(): void {
    this.services.links.openLink(config.clientConfig.ourDoctorsLink());
  }

  async checkConfirmVisitedDoctor(doctor: DoctorRecord): Promise<{ viewShown: boolean }> {
    const isHere = this.services.viewService.rememberView();
    const { checkConfirmVisitedDoctor } = await import('../new-message/ask/confirm-visited');
    // If the user has left the view, the promise never settles, so that the caller doesn't go on.
    return isHere() ? checkConfirmVisitedDoctor(doctor, this.services) : new Promise(() => {});
  }

  /** Returns the country in which the patient searches for doctors, or undefined if the directory isn't loaded yet. */
  getPatientCurrentCountry(): string | undefined {
    const { services } = this;
    return 'verifiedDoctorService' in services ? services.verifiedDoctorService.getCurrentCountry() : undefined;
  }

  /** Calls `way` unless the user leaves the view while `fetching` is running. */
  async #goOn<Part>(fetching: Promise<Part>, way: (part: Part) => unknown): Promise<void> {
    const { navigation, viewService } = this.services;
    // A clinic's script may call a method of this module and then immediately close its own view. So the view that the
    // user must not leave is remembered only after a short delay, when the script's view is already closed.
    const remembering = navigation.delayHandler().then(() => viewService.rememberView());
    const [part, isHere] = await Promise.all([navigation.guardSlowOpening(fetching), remembering]);
    if (isHere()) await way(part);
  }

  async #links(): Promise<DoctorLinks> {
    const [{ DoctorLinks }] = await Promise.all([
      import('../links/doctor-links'),
      this.services.featureParts.ready('messages'),
    ]);
    return new DoctorLinks(this.services);
  }

  /** Loads the code for new questions when it is needed for the first time. */
  async #entries(): Promise<CaseEntries> {
    const [{ CaseEntries }] = await Promise.all([
      import('./case-entries'),
      this.services.featureParts.ready('messages'),
    ]);
    return new CaseEntries(this.services);
  }
}
