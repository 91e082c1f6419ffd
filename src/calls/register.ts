import type { Services } from '../shell/services';
import { stored } from '../shell/storage/keys';
import { publishCurrentCall } from './entry/current-call';
import { ThirdPartyVideoModule } from './outside/third-party-video-module';
import { recordingView, videoCallView } from './views';

export function registerCalls(services: Services): void {
  const { moduleService, threadExtensions, viewService } = services;
  publishCurrentCall();
  viewService.registerViews([videoCallView, recordingView]);
  const outsideCalls: object = new ThirdPartyVideoModule(services);
  moduleService.register('third-party-video', outsideCalls);
  threadExtensions.add(() => import('./entry/extension'));
  returnToCall(services);
}

/** The page was loaded anew in the middle of a call: the conversation offers to join again. */
function returnToCall({ moduleService, reports, user }: Services): void {
  const call = stored.runningCall.take();
  if (!call || call.userId !== user.id) return;
  moduleService.defaultViewReady
    .then(() => moduleService.getModuleByName('messages')?.openThreadView(call.shareId))
    .catch((error) => reports.trackError(error));
}
