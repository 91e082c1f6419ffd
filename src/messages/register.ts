import { untilStartIsOver } from '../shell/helpers/later';
import type { PushPayload } from '../shell/notifications/payloads';
import type { Services } from '../shell/services';
import { DiagnosisModule } from './diagnosis/diagnosis-module';
import { registerLinks } from './links/register-links';
import type { NewMessageSteps } from './model/new-message-steps';
import { MessagesModule } from './section/messages-module';
import { ThreadExtensions } from './thread-extensions';
import { NewMessageViews } from './views';

export function registerMessages(services: Services): void {
  const { appState, featureParts, moduleService } = services;
  services.threadExtensions = new ThreadExtensions();
  services.threadExtensions.add(() => import('./own-extensions'));
  featureParts.add('messages', {
    needs: ['doctors', 'profile', 'documents'],
    load: async () => (await import('./services')).createMessageServices,
  });
  const messages = new MessagesModule(services, stepsOf(services));
  moduleService.register('messages', messages);
  // Updates the number of unread messages on the section's tab.
  let isStartOver: Promise<void> | undefined;
  appState.bind('running', () => {
    // A page that shows another person's shared data has no conversations.
    if (services.user.isShare) return;
    // Nothing to do if the conversations are open: that section updates itself when the application returns to the
    // foreground. At the start, when `isStartOver` is still undefined, the section doesn't always do that.
    if (isStartOver && moduleService.currentModuleName === 'messages') return;
    isStartOver ??= untilStartIsOver();
    return isStartOver.then(() => messages.checkForNewMessages());
  });
  registerPayloads(services, messages);
  const diagnosis: object = new DiagnosisModule(services);
  moduleService.register('diagnosis', diagnosis);
  registerLinks(services);
}

/** Returns the steps of a new message that other features can open. */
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

function registerPayloads(services: Services, messages: MessagesModule): void {
  const { payloadTypes } = services;
  // Until the conversations are loaded, all messages are announced, because it isn't known which groups are muted.
  const isAnnounced = ({ shareId = '' }: PushPayload) =>
    !('shareService' in services && services.shareService.getShare(shareId)?.groupChat?.isMutedChat);
  const process = (payload: PushPayload) => messages.processPendingMessage(payload);
  // When the patient accepts a call, the conversation normally opens first, and then the call. But if the conversation
  // can't open without interrupting the user (`hasRoom` returns false), only the call opens, above the current view.
  // For the conversation, the current view would have to be closed. That view could ask about unsaved changes, which
  // would delay the call.
  const liesOver = ({ acceptVideoCall }: PushPayload) => Boolean(acceptVideoCall) && !messages.hasRoom();
  const onTap = async (payload: PushPayload) => {
    if (payload.shareId && !liesOver(payload)) await messages.openThreadView(payload.shareId);
    if (payload.acceptVideoCall) await messages.processVideoCallMessage(payload);
  };
  const isShown = (payload: PushPayload) => liesOver(payload) || messages.isThreadShown(payload.shareId);
  payloadTypes.register('message', { process, onTap, isShown, section: 'messages', isAnnounced });
  payloadTypes.register('information_message', { process });
  payloadTypes.register('seenMessages', { process });
  payloadTypes.register('unreadMessage', { section: 'messages' });
  payloadTypes.register('case', { isAnnounced: () => true });
}
