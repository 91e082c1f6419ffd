import type { Services } from '../shell/services';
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
}
