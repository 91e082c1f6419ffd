import { texts } from '../localization';
import { WhiteLabelEventEmitter } from '../shell/hooks/white-label-events';
import { openSection } from '../shell/navigation/open-section';
import { placeholderModule } from '../shell/placeholder/section-placeholder';
import { sectionIcons } from '../shell/section-icons';
import type { Services } from '../shell/services';

export function registerMessages(services: Services): void {
  const messages = placeholderModule(services, 'messages', {
    icon: sectionIcons.messages,
    title: texts.messagesTitle,
    text: texts.messagesComing,
  });
  services.moduleService.register('messages', messages);
  registerPayloads(services, () => messages.refresh?.());
  registerRequests(services);
}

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
