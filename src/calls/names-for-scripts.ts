import type { ThreadMessage } from '../messages';
import type { PatientProfile } from '../profile';
import { addNames, addOtherNames } from '../shell/helpers/add-names';
import type { Services } from '../shell/services';
import type { ThirdPartyVideoModule } from './outside/third-party-video-module';

/** Functions of `VideoCallReceiver` that clinics' scripts know by another name. Left is the function's name in this
 *  code, right is the name in the scripts. */
const ofReceiver = { skip: 'checkSkipMessage', beforeNew: 'onBeforeMessagesAppended', onCard: 'prepareCallMessage' };

/** Adds the functions and names by which scripts of clinics control video calls. */
export function publishForScripts({ messageController, moduleService }: Services): void {
  messageController.bind('threadViewModelCreated', ({ threadViewModel }) =>
    addOtherNames(threadViewModel.videoCallReceiver, ofReceiver),
  );
  const module = moduleService.getModuleByName('third-party-video') as ThirdPartyVideoModule;
  addNames(module, {
    joinRoom(
      { apt, roomUrl: url, shareId }: { roomUrl: string; apt?: object; shareId?: string },
      profile: PatientProfile | null,
      callId: string,
      isAudio?: boolean,
    ) {
      const message = { callId, shareId, customMessageData: { videoRoom: { apt, url } } } as ThreadMessage;
      return module.joinCustomCall(message, profile, isAudio);
    },
    minimizeCall: async () => (await module.call)?.minimizeCall(),
    maximizeCall: async () => (await module.call)?.maximizeCall(),
    onLeave: async () => (await module.call)?.leave(),
    destroyCallFrame: async () => (await module.call)?.leave(),
  });
}
