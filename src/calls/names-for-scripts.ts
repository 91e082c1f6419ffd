import type { ThreadMessage } from '../messages';
import type { PatientProfile } from '../profile';
import { addNames } from '../shell/helpers/add-names';
import type { Services } from '../shell/services';
import type { ThirdPartyVideoModule } from './outside/third-party-video-module';

/** What scripts of editions find of calls in outside rooms beside what the application calls itself. */
export function publishForScripts({ moduleService }: Services): void {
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
