import { WhiteLabelEventEmitter } from '../shell/hooks/white-label-events';
import { openSection } from '../shell/navigation/open-section';
import type { PushPayload } from '../shell/notifications/payloads';
import type { Services } from '../shell/services';
import { DiagnosisModule } from './diagnosis/diagnosis-module';
import type { NewMessageSteps } from './model/new-message-steps';
import { ownExtensions } from './own-extensions';
import { MessagesModule } from './section/messages-module';
import { ThreadExtensions } from './thread-extensions';
import { NewMessageViews } from './views';

export function registerMessages(services: Services): void {
  const { appState, featureParts, moduleService } = services;
  services.threadExtensions = new ThreadExtensions();
  for (const [name, load] of ownExtensions) services.threadExtensions.add(name, load);
  featureParts.add('messages', {
    needs: ['doctors', 'profile', 'documents'],
    load: async () => (await import('./services')).createMessageServices,
  });
  const messages = new MessagesModule(services, stepsOf(services));
  moduleService.register('messages', messages);
  // The tab shows how many messages are unread, whichever section is open.
  appState.bind('running', () => messages.checkForNewMessages());
  registerPayloads(services, messages);
  const diagnosis: object = new DiagnosisModule(services);
  moduleService.register('diagnosis', diagnosis);
  registerRequests(services);
}

/** Steps of a new message that other features ask for as well. */
const stepsOf = (services: Services): NewMessageSteps => ({
  getNewMessageViews: () => NewMessageViews,
  async createSelectPatientViewModel() {
    const [{ SelectPatientViewModel }] = await Promise.all([
      import('./new-message/select-patient-view-model'),
      services.featureParts.ready('profile'),
    ]);
    return new SelectPatientViewModel(services);
  },
});

function registerPayloads({ payloadTypes }: Services, messages: MessagesModule): void {
  const process = (payload: PushPayload) => messages.processPendingMessage(payload);
  const onTap = ({ shareId }: PushPayload) => (shareId ? messages.openThreadView(shareId) : undefined);
  payloadTypes.register('message', { process, onTap, section: 'messages', isAnnounced: true });
  payloadTypes.register('information_message', { process });
  payloadTypes.register('seenMessages', { process });
  payloadTypes.register('unreadMessage', { section: 'messages' });
  payloadTypes.register('case', { isAnnounced: true });
}

/** What leads into a conversation: requests of the site, and the links of doctors and appointments. */
const WAYS_IN = ['open-unread-messages', 'code-connect', 'open-share', 'new-case', '/viewdoctor/', '/confirm/'];

function registerRequests(services: Services): void {
  const { appRequests } = services;
  for (const name of WAYS_IN) appRequests.register(name, () => openSection(services, 'messages'));
  appRequests.register('join-group', async (code) => {
    const [{ JoinGroupService }] = await Promise.all([
      import('./groups/join-group-service'),
      openSection(services, 'messages'),
      services.featureParts.ready('messages'),
    ]);
    await new JoinGroupService(services).checkJoinGroup(code);
  });
  // The service has done it already.
  appRequests.register('email-verified', () => {});
  appRequests.register('custom-request', (customRequest) =>
    WhiteLabelEventEmitter.Get().trigger('appRequest.customRequest', { customRequest }),
  );
}
