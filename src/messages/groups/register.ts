/*
 * Connects group conversations to the rest of the application: a view, an extension for threads
 * and the `join-group` request. The extension and the joining code are imported when they are
 * first needed.
 */
import { openSection } from '../../shell/navigation/open-section';
import type { Services } from '../../shell/services';
import { chatInfoView } from './views';

export function registerGroups(services: Services): void {
  const { appRequests, featureParts, threadExtensions, viewService } = services;
  viewService.registerViews([chatInfoView]);
  threadExtensions.add('groupChats', async () => (await import('./extension')).groupsExtension);
  appRequests.register('join-group', async (code) => {
    // The join starts after all three have finished. If one of them fails, the code isn't sent.
    const [{ JoinGroupService }] = await Promise.all([
      import('./join-group-service'),
      openSection(services, 'messages'),
      featureParts.ready('messages'),
    ]);
    await new JoinGroupService(services).checkJoinGroup(code);
  });
}
