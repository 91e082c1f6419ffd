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

/** What comes with the section's services. */
export interface MessagesModule extends ModuleNames {}

/** The section "messages". It is there from the start, so it only knows the way to the rest. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: its services put the other members onto it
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

  /** Other features and scripts of editions reach it by the section. */
  get messageController(): MessageController {
    return this.services.messageController;
  }

  get groupChatManage(): Services['groupChatManage'] {
    return this.services.groupChatManage;
  }

  /** Questionnaires of apps. Wait for the services of the assistant first. */
  get standaloneMedicalFormService(): Services['standaloneMedicalFormService'] {
    return this.services.standaloneMedicalFormService;
  }

  getMessageController(): MessageController {
    return this.messageController;
  }

  askAhead(): void {
    const services: object = this.services;
    if ('shareService' in services) return;
    // The section asks again then, and hears what is wrong.
    this.services.shareList.getItems().catch(() => {});
  }

  prepareDefaultView(done: () => void): void {
    this.messageController.navigateMessages();
    done();
  }

  refresh(): void {
    void this.checkForNewMessages();
  }

  /** After the start, and whenever the application is back in front. */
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
    // A notice would look like another call.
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

  /** A conversation that the user sees already stays, with what is being written or recorded in it. */
  isThreadShown(shareId?: string): boolean {
    const { viewService } = this.services;
    if (!shareId || viewService.getCurrentViewId() !== threadView.viewId) return false;
    return viewService.getViewModel(threadView)?.thread?.originalShare._id === shareId;
  }

  /** A conversation can open, and nothing would be closed or lost for it but another one. */
  hasRoom(): boolean {
    const { sectionService, viewService } = this.services;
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

  /** The bank's result page calls it on the page that opened it. */
  async onPaymentRedirect(response: string, _provider: string, result?: object): Promise<void> {
    await this.services.featureParts.ready('payments');
    await this.services.boricaPayments.onPaymentResponseWeb(response, result);
  }

  /** At once if possible: browsers open a window only during the press. */
  async startPayment(...payment: Parameters<Services['paymentService']['startPayment']>): Promise<void> {
    const services: object = this.services;
    if (!('paymentService' in services)) await this.services.featureParts.ready('payments');
    await this.services.paymentService.startPayment(...payment);
  }

  /** Presses "Send" in the open conversation, for scripts of editions. */
  sendCurrentMessage(): void {
    this.getThreadViewModel()?.onSend({ preventDefault() {} });
  }

  /** Begins a conversation with a doctor: with the questions, the help and the payment that it takes. */
  async openConversation(
    doctor: DoctorRecord,
    { additionalData }: { additionalData?: Partial<NewMessageContext> } = {},
  ): Promise<void> {
    await this.#goOn(this.services.featureParts.ready('messages'), () =>
      this.messageController.navigateToNewMessage(doctor, additionalData),
    );
  }

  /** Begins with the plans of a doctor. */
  async subscribeDoctor(doctor: DoctorRecord): Promise<void> {
    await this.#goOn(this.services.featureParts.ready('messages'), () =>
      this.messageController.subscribeDoctor(doctor),
    );
  }

  /** What conversations are, and how they work. */
  async openMessagesHelp(): Promise<void> {
    await this.#goOn(this.#entries(), (entries) => entries.openMessagesHelp());
  }

  /** Explains a case for the service's own doctors, and begins one. */
  async startSendCase(): Promise<void> {
    await this.#goOn(this.#entries(), (entries) => entries.startSendCase());
  }

  async askVemoraDoctor(): Promise<void> {
    await this.#goOn(this.#entries(), (entries) => entries.askVemoraDoctor());
  }

  /** Asks somebody about a document. */
  async askForImage(image: ImageRecord): Promise<void> {
    await this.#goOn(this.#entries(), (entries) => entries.askForImage(image));
  }

  /** Shows an answered questionnaire, wherever it was kept. */
  async openFilledForm(form: CompletedMedicalForm): Promise<void> {
    await this.services.featureParts.ready('assistant');
    this.services.medicalFormResultService.showFilledForm(form);
  }

  /** The patient chooses one of their doctors. Whoever asked goes back from there. */
  async selectDoctorView(callback: (doctor: ChosenDoctor) => void): Promise<void> {
    await this.#goOn(this.#entries(), (entries) => entries.selectDoctor(callback));
  }

  /** Handles the links and requests that still wait. */
  tryPreloadViews(): Promise<void> {
    return this.services.appRequests.handleWaiting();
  }

  /** Opens a doctor by the code of a link, or a new conversation with them. */
  async loadDoctorByCode(code: string, startMessage = false): Promise<DoctorRecord | undefined> {
    return (await this.#links()).loadDoctorByCode(code, { startMessage });
  }

  /** Opens the conversation that an appointment of the booking platform belongs to. */
  async openShareByAppointmentId(appointmentId: string, subView?: string): Promise<void> {
    await (await this.#links()).openShareByAppointmentId(appointmentId, subView);
  }

  /** The specialists whom the patient has marked on the booking platform. */
  openFavDoctors(): void {
    this.services.moduleService.getModuleByName('calendars')?.openFavorites();
  }

  /** Asks what the patient feels, and tells what it may be. `condition`: one that nobody has named yet. */
  navigateToBot(condition?: Condition): void {
    this.services.symptomChecker.open(condition);
  }

  /** The assistant has asked about anybody, whoever is shown. */
  async askDoctorFromAi(): Promise<void> {
    await this.#goOn(this.#entries(), (entries) => entries.askForAnybody());
  }

  async askDoctorFromCondition(): Promise<void> {
    await this.#goOn(this.#entries(), (entries) => entries.ask());
  }

  /** Tells the service what patients miss. */
  openWhatsNext(): void {
    this.services.links.openLink(config.clientConfig.ourDoctorsLink());
  }

  async checkConfirmVisitedDoctor(doctor: DoctorRecord): Promise<{ viewShown: boolean }> {
    const isHere = this.services.viewService.rememberView();
    const { checkConfirmVisitedDoctor } = await import('../new-message/ask/confirm-visited');
    // It stays pending for whoever leaves.
    return isHere() ? checkConfirmVisitedDoctor(doctor, this.services) : new Promise(() => {});
  }

  /** Where the patient looks for doctors; nothing before the directory is there. */
  getPatientCurrentCountry(): string | undefined {
    const { services } = this;
    return 'verifiedDoctorService' in services ? services.verifiedDoctorService.getCurrentCountry() : undefined;
  }

  /** Whoever has left before the code was there isn't taken on. Scripts of editions may leave a view of their own with the
   *  same press. */
  async #goOn<Part>(fetching: Promise<Part>, way: (part: Part) => unknown): Promise<void> {
    const { navigation, viewService } = this.services;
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

  /** They arrive with the first press that needs them. */
  async #entries(): Promise<CaseEntries> {
    const [{ CaseEntries }] = await Promise.all([
      import('./case-entries'),
      this.services.featureParts.ready('messages'),
    ]);
    return new CaseEntries(this.services);
  }
}
