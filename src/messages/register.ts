import { texts } from '../localization';
import { WhiteLabelEventEmitter } from '../shell/hooks/white-label-events';
import { openSection } from '../shell/navigation/open-section';
import { placeholderModule } from '../shell/placeholder/section-placeholder';
import { sectionIcons } from '../shell/section-icons';
import type { Services } from '../shell/services';
import { DiagnosisModule } from './diagnosis/diagnosis-module';
import type { NewMessageSteps } from './model/new-message-steps';
import { NewMessageViews } from './views';

export function registerMessages(services: Services): void {
  const messages = placeholderModule(services, 'messages', {
    icon: sectionIcons.messages,
    title: texts.messagesTitle,
    text: texts.messagesComing,
  });
  services.viewService.registerViews(Object.values(NewMessageViews));
  services.moduleService.register('messages', Object.assign(messages, { factory: stepsOf(services) }));
  const diagnosis: object = new DiagnosisModule(services);
  services.moduleService.register('diagnosis', diagnosis);
  registerPayloads(services, () => messages.refresh?.());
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

function registerPayloads({ payloadTypes }: Services, refresh: () => void): void {
  payloadTypes.register('message', { process: refresh, section: 'messages', isAnnounced: true });
  payloadTypes.register('information_message', { process: refresh });
  payloadTypes.register('seenMessages', { process: refresh });
  payloadTypes.register('unreadMessage', { section: 'messages' });
  payloadTypes.register('case', { isAnnounced: true });
}

/** What leads into a conversation: requests of the site, and the links of doctors and appointments. */
const WAYS_IN = [
  'open-unread-messages',
  'join-group',
  'code-connect',
  'open-share',
  'new-case',
  '/viewdoctor/',
  '/confirm/',
];

function registerRequests(services: Services): void {
  const { appRequests } = services;
  for (const name of WAYS_IN) appRequests.register(name, () => openSection(services, 'messages'));
  // The service has done it already.
  appRequests.register('email-verified', () => {});
  appRequests.register('custom-request', (customRequest) =>
    WhiteLabelEventEmitter.Get().trigger('appRequest.customRequest', { customRequest }),
  );
}
