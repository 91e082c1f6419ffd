import type { Services } from '../shell/services';
import { stored } from '../shell/storage/keys';
import { publishCurrentCall, untilCallIsOver } from './entry/current-call';
import { ThirdPartyVideoModule } from './outside/third-party-video-module';
import { recordingView, videoCallView } from './views';

export function registerCalls(services: Services): void {
  const { moduleService, threadExtensions, userStart, viewService } = services;
  publishCurrentCall();
  userStart.untilFree = untilCallIsOver;
  viewService.registerViews([videoCallView, recordingView]);
  const outsideCalls: object = new ThirdPartyVideoModule(services);
  moduleService.register('third-party-video', outsideCalls);
  threadExtensions.add(() => import('./entry/extension'));
  returnToCall(services).catch((error) => services.reports.trackError(error));
}

/** After a reload, opens the conversation in which the user was in a call or was being called. The conversation offers
 *  to join as long as the call goes on. */
async function returnToCall({ moduleService, user, userStart }: Services): Promise<void> {
  const call = stored.runningCall.read();
  await userStart.ready;
  await moduleService.defaultViewReady;
  if (call && call.userId === user.id) await moduleService.getModuleByName('messages')?.openThreadView(call.shareId);
}
