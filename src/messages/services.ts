/*
 * Creates the services for messages, stores them on the shared `services` object, and connects
 * them to the `messages` module and the popups. The order matters: `moduleNames` reads
 * `services.messageController` as soon as it is called, so the controller must be stored before
 * that.
 */
import type { Services } from '../shell/services';
import { Outbox } from './attachments/outgoing/outbox';
import { MessageDraftStore } from './conversation/message-draft-store';
import { MessageDataService } from './data/message-data-service';
import { ShareThreadService } from './data/share-thread-service';
import { GroupChatManager } from './groups/group-chat-manager';
import MessageNotice from './list/MessageNotice.vue';
import { MessageController } from './section/message-controller';
import { moduleNames } from './section/module-names';

declare module '../shell/services' {
  interface Services {
    messageController: MessageController;
    /** Draft of the first message in a new conversation. */
    newMessageDraft: MessageDraftStore;
  }
}

export function createMessageServices(services: Services): void {
  const messageService = new MessageDataService(new ShareThreadService(services), services);
  services.messageController = new MessageController(services, messageService);
  services.newMessageDraft = new MessageDraftStore(services);
  services.groupChatManage = new GroupChatManager(services);
  services.outbox = new Outbox(services);
  // Copies the functions onto the existing module, and throws if no module has this name.
  Object.assign(services.moduleService.getModuleByName('messages')!, moduleNames(services));
  // `showNotification` opens the popup by this same id, so the two must stay equal.
  services.popupService.register('#message-notification-popup', MessageNotice);
}
