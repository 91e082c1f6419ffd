import type { Services } from '../shell/services';
import { Outbox } from './attachments/outgoing/outbox';
import { MessageDataService } from './data/message-data-service';
import { ShareThreadService } from './data/share-thread-service';
import { GroupChatManager } from './groups/group-chat-manager';
import MessageNotice from './list/MessageNotice.vue';
import { MessageController } from './section/message-controller';

declare module '../shell/services' {
  interface Services {
    messageController: MessageController;
  }
}

export function createMessageServices(services: Services): void {
  const messageService = new MessageDataService(new ShareThreadService(services), services);
  services.messageController = new MessageController(services, messageService);
  services.groupChatManage = new GroupChatManager(services);
  services.outbox = new Outbox(services);
  services.popupService.register('#message-notification-popup', MessageNotice);
}
