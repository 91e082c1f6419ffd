import type { DoctorRecord, Share } from '../doctors';
import { addNames } from '../shell/helpers/add-names';
import type { Services } from '../shell/services';
import { stored } from '../shell/storage/keys';
import { askScript, type ObservableObject, plainCopy } from '../toolkit';
import { vemoraThread } from './cards/edition-template';
import { PatientThreadViewModel } from './conversation/patient-thread-view-model';
import { MessagesViewModel } from './list/messages-view-model';
import type { Avatar } from './model/group-chat';
import type { PreparedMessage } from './model/prepared-message';
import { PatientNewMessageViewModel } from './new-message/message/new-message-view-model';
import type { NewMessageContext } from './new-message/new-message-context';
import { PatientNewMessageWizard } from './new-message/new-message-wizard';
import { SelectOtherRecipientViewModel } from './new-message/select-other-recipient-view-model';
import { SelectPatientViewModel } from './new-message/select-patient-view-model';
import { namePayments } from './paying/names-for-scripts';
import type { MessageController } from './section/message-controller';
import { NewMessageViews } from './views';

/** Events of a view model for searching doctors. A clinic's scripts create this view model. */
interface SearchEvents {
  openHelp: object;
  findVerifiedDoctor: Parameters<MessageController['openFindDoctor']>[0] & object;
}

/** Returns the functions with which a clinic's scripts create view models and services of the messages section. */
const createFactory = (services: Services) => ({
  getNewMessageViews: () =>
    Object.fromEntries(Object.entries(NewMessageViews).map(([name, { viewId }]) => [name, viewId])),
  createMessagesViewModel: () => new MessagesViewModel(services),
  createThreadViewModel: () => new PatientThreadViewModel(services),
  createNewMessageViewModel: () => new PatientNewMessageViewModel(services),
  createSelectOtherRecipientViewModel: () => new SelectOtherRecipientViewModel(services),
  createSelectPatientViewModel: () => new SelectPatientViewModel(services),
  // Always returns the existing service, because a second one would have its own list of conversations.
  createMessageService: () => services.messageController.messageService,
  createNewMessageWizard: () => new PatientNewMessageWizard(services),
});

/** Properties such as `msgFirst` that tell a clinic's templates the position of a card in its group. */
const placeNames = Object.fromEntries(
  (['single', 'first', 'middle', 'last'] as const).map((place) => [
    `msg${place.charAt(0).toUpperCase()}${place.slice(1)}`,
    {
      configurable: true,
      get(this: PreparedMessage) {
        return this.groupStatus === place;
      },
    },
  ]),
);

const eventNames = (...names: string[]) => Object.fromEntries(names.map((name) => [name, name]));

/** Adds members to an open conversation, under the names that a clinic's templates and scripts use. */
function nameThread(thread: PatientThreadViewModel, services: Services): void {
  const prepare = thread._prepareMessage.bind(thread);
  const { state } = thread.loaders;
  const tellScreen = (event: string) => thread.trigger(event as 'viewShown', {});
  namePayments(thread, services);
  addNames(thread, {
    get messagesLoaderVisible() {
      return state.isList;
    },
    get smallMessagesLoaderVisible() {
      return state.isSmall;
    },
    get messageWaitingVisible() {
      return state.isTyping;
    },
    get patientInitialsVisible() {
      return Boolean(thread.patientInitials);
    },
    raisedEvents: eventNames(
      ...['otherParticipantInfo', 'newMessageSend', 'openImage', 'signDocumentEvent', 'reviewDocumentEvent'],
      ...['viewDiagnosis', 'viewPrescription', 'viewTreatmentPlan'],
      ...['openCasePayment', 'openConsultationHelp', 'continuePrepayment', 'subscribeDoctorSelected'],
    ),
    onBeforeResize: () => tellScreen('beforeresize'),
    onAfterResize: () => tellScreen('afterresize'),
    threadHeaderVisible: () => thread.isHeaderVisible,
    onScroll() {
      thread.newMessageBalloonVisible = false;
    },
  });
  thread._prepareMessage = (...message) => Object.defineProperties(prepare(...message), placeNames);
}

/** Members that a clinic's scripts use on the list of conversations. In the isolated mode, patients who come through a
 *  clinic see only its doctors. */
const listNames = {
  get isIsolatedMode() {
    return stored.customIsIsolated.read() === 'true';
  },
  // Empty, because `isIsolatedMode` is read from the storage each time.
  refreshIsolationState() {},
  /** Opens a group after a press on the picture of one of its members. */
  onThreadAvatarClick(this: MessagesViewModel, press: { data: Avatar; preventDefault?(): void }) {
    press.preventDefault?.();
    const row = this.threadModels.find(({ avatars }) => avatars.includes(press.data));
    if (row) this.onThreadSelect(row);
  },
};

/** Members that a clinic's scripts use in the step in which a new message is written. */
const newMessageNames = ({ moduleService }: Services) => ({
  showShareDetails: false,
  onInformation(this: NewMessageStep) {
    this.showShareDetails = !this.showShareDetails;
  },
  onClose(this: NewMessageStep) {
    this.showShareDetails = false;
  },
  onDoctorClick(this: NewMessageStep) {
    if (!this.isForOwnDoctors)
      moduleService.getModuleByName('messages')!.showOtherRecipientInfo(plainCopy(this.otherRecipient as DoctorRecord));
  },
});

type NewMessageStep = PatientNewMessageViewModel & { showShareDetails: boolean };

/** Shows or hides the link to the booking partner, if the menu of a clinic's edition has such a link. */
function showPartnerLink({ ordavioHelper, user }: Pick<Services, 'ordavioHelper' | 'user'>): void {
  const entry = document.getElementById('open-ordavio-section');
  if (!entry) return;
  const { calendarCountry, calendarVisible } = user.customData;
  entry.hidden = !calendarVisible;
  if (!calendarVisible) return;
  entry.style.removeProperty('display');
  const link = entry.closest('a') ?? entry.querySelector('a');
  link?.setAttribute('href', ordavioHelper.getRedirectUrl('', calendarCountry));
}

/** Adds functions for a clinic's scripts. The application calls some of them too, so that scripts can replace them. */
export function publishForScripts(services: Services): void {
  const { messageController, moduleService, publicNames, viewService } = services;
  const module = moduleService.getModuleByName('messages')!;
  const factory = createFactory(services);
  const checkForNewMessages = module.checkForNewMessages.bind(module);
  const names = {
    factory,
    checkForNewMessages() {
      showPartnerLink(services);
      return checkForNewMessages();
    },
    navigateToDefaultView: (done = () => {}) => module.prepareDefaultView(done),
    onPrepareResumeApp: () => messageController.messagesViewModel?.showLoadingThreads(),
    onResumeAppOffline: () => messageController.messagesViewModel?.showLoadingThreads(false),
  };
  const named = Object.assign(module, names);
  services.appState.bind('resuming', () => named.onPrepareResumeApp());
  services.appState.bind('offline', () => named.onResumeAppOffline());
  messageController.bind('threadViewModelCreated', ({ threadViewModel }) => nameThread(threadViewModel, services));
  addNames(MessagesViewModel.prototype, listNames);
  addNames(PatientNewMessageViewModel.prototype, newMessageNames(services));
  Object.assign(messageController, {
    paymentService: services.paymentService,
    updateSettings: (settings: Parameters<MessagesViewModel['setSettings']>[0]) =>
      messageController.messagesViewModel?.setSettings(settings),
    loadDoctorByCode: (code: string, { startMessage = false } = {}) => module.loadDoctorByCode(code, startMessage),
    openShareByAppointmentId: (id: string, subView?: string) => module.openShareByAppointmentId(id, subView),
    tryPreloadViews: () => module.tryPreloadViews(),
    showLoadingThreads: (isShown?: boolean) => messageController.messagesViewModel?.showLoadingThreads(isShown),
    module,
    factory,
    newMessageWizard: { start: (context: NewMessageContext = {}) => messageController.startNewMessage(context) },
    bindSearchEvents(search: ObservableObject<SearchEvents>) {
      search.bind('openHelp', () => void module.openMessagesHelp());
      search.bind('findVerifiedDoctor', (filter) => messageController.openFindDoctor(filter));
    },
    // The application creates its own screens with the factory as well. So if a script replaces one of the factory's
    // functions, these screens change too.
    createList: () => askScript(() => factory.createMessagesViewModel()) ?? new MessagesViewModel(services),
    createThread: () => askScript(() => factory.createThreadViewModel()) ?? new PatientThreadViewModel(services),
    navigateSelectOtherRecipient: (context: NewMessageContext = {}) => messageController.startNewMessage(context),
  });
  const { messageService } = messageController;
  const { threadService } = messageService;
  const prepareDbThread = async (share: Share) => threadService.prepareThread(share);
  addNames(threadService, {
    prepareDbThread,
    prepareEmptyThread: (share: Share) => threadService.prepareThread(share),
  });
  Object.assign(messageService, {
    events: messageService,
    eventNames: eventNames('threadsChanged'),
    prepareDbThread,
    hasFamilyMembers: () => services.profileService.hasFamilyMembers(),
    createNewMessage: ({ shareId }: Pick<DoctorRecord, 'shareId'>) => ({ shareId }),
    getOurDoctors: () => messageController.platformDoctors.getDoctors(),
  });
  publicNames.ofPage({
    vemoraThread,
    newMessageEditShare() {
      (
        viewService.getViewModel(NewMessageViews.newMessage) as PatientNewMessageViewModel | undefined
      )?.onEditShareInfo();
    },
  });
}
