import type { DoctorRecord } from '../doctors';
import { addNames } from '../shell/helpers/add-names';
import type { Services } from '../shell/services';
import type { ObservableObject } from '../toolkit';
import { vemoraThread } from './cards/edition-template';
import { PatientThreadViewModel } from './conversation/patient-thread-view-model';
import { MessagesViewModel } from './list/messages-view-model';
import type { PreparedMessage } from './model/prepared-message';
import { PatientNewMessageViewModel } from './new-message/message/new-message-view-model';
import type { NewMessageContext } from './new-message/new-message-context';
import { PatientNewMessageWizard } from './new-message/new-message-wizard';
import { SelectOtherRecipientViewModel } from './new-message/select-other-recipient-view-model';
import { SelectPatientViewModel } from './new-message/select-patient-view-model';
import type { MessageController } from './section/message-controller';
import { NewMessageViews } from './views';

/** What an edition's own search asks for. */
interface SearchEvents {
  openHelp: object;
  findVerifiedDoctor: Parameters<MessageController['openFindDoctor']>[0] & object;
}

/** Makes what the section works with. */
const createFactory = (services: Services) => ({
  getNewMessageViews: () =>
    Object.fromEntries(Object.entries(NewMessageViews).map(([name, { viewId }]) => [name, viewId])),
  createMessagesViewModel: () => new MessagesViewModel(services),
  createThreadViewModel: () => new PatientThreadViewModel(services),
  createNewMessageViewModel: () => new PatientNewMessageViewModel(services),
  createSelectOtherRecipientViewModel: () => new SelectOtherRecipientViewModel(services),
  createSelectPatientViewModel: () => new SelectPatientViewModel(services),
  // A second one would have conversations of its own.
  createMessageService: () => services.messageController.messageService,
  createNewMessageWizard: () => new PatientNewMessageWizard(services),
});

/** The place of a card among its neighbours, for its markup. */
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

/** What markup and scripts call on an open conversation. */
function nameThread(thread: PatientThreadViewModel): void {
  const prepare = thread._prepareMessage.bind(thread);
  addNames(thread, {
    threadHeaderVisible: () => thread.isHeaderVisible,
    onScroll() {
      thread.newMessageBalloonVisible = false;
    },
  });
  thread._prepareMessage = (...message) => Object.defineProperties(prepare(...message), placeNames);
}

/** What scripts of editions find of the messages beside what the application calls itself. */
export function publishForScripts(services: Services): void {
  const { messageController, moduleService, publicNames, viewService } = services;
  const module = moduleService.getModuleByName('messages')!;
  const factory = createFactory(services);
  const names = {
    factory,
    navigateToDefaultView: (done = () => {}) => module.prepareDefaultView(done),
    onPrepareResumeApp: () => messageController.messagesViewModel?.showLoadingThreads(),
    onResumeAppOffline: () => messageController.messagesViewModel?.showLoadingThreads(false),
  };
  const named = Object.assign(module, names);
  services.appState.bind('resuming', () => named.onPrepareResumeApp());
  services.appState.bind('offline', () => named.onResumeAppOffline());
  messageController.bind('threadViewModelCreated', ({ threadViewModel }) => nameThread(threadViewModel));
  Object.assign(messageController, {
    loadDoctorByCode: (code: string, { startMessage = false } = {}) => module.loadDoctorByCode(code, startMessage),
    openShareByAppointmentId: (id: string, subView?: string) => module.openShareByAppointmentId(id, subView),
    tryPreloadViews: () => module.tryPreloadViews(),
    showLoadingThreads: (isShown?: boolean) => messageController.messagesViewModel?.showLoadingThreads(isShown),
    module,
    factory,
    newMessageWizard: { start: (context: NewMessageContext) => messageController.startNewMessage(context) },
    bindSearchEvents(search: ObservableObject<SearchEvents>) {
      search.bind('openHelp', () => void module.openMessagesHelp());
      search.bind('findVerifiedDoctor', (filter) => messageController.openFindDoctor(filter));
    },
    // Our own screens come from the factory, too.
    createList: () => factory.createMessagesViewModel(),
    createThread: () => factory.createThreadViewModel(),
    navigateSelectOtherRecipient: (context: NewMessageContext = {}) => messageController.startNewMessage(context),
  });
  Object.assign(messageController.messageService, {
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
