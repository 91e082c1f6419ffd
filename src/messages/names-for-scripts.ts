import type { DoctorRecord } from '../doctors';
import type { Services } from '../shell/services';
import { vemoraThread } from './cards/edition-template';
import type { PatientNewMessageViewModel } from './new-message/message/new-message-view-model';
import type { NewMessageContext } from './new-message/new-message-context';
import { NewMessageViews } from './views';

/** What scripts of editions find of the messages beside what the application calls itself. */
export function publishForScripts(services: Services): void {
  const { messageController, moduleService, publicNames, viewService } = services;
  const module = moduleService.getModuleByName('messages')!;
  Object.assign(messageController, {
    loadDoctorByCode: (code: string, { startMessage = false } = {}) => module.loadDoctorByCode(code, startMessage),
    openShareByAppointmentId: (id: string, subView?: string) => module.openShareByAppointmentId(id, subView),
    tryPreloadViews: () => module.tryPreloadViews(),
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
