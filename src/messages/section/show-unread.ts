import type { Services } from '../../shell/services';

/** On the section's tab and on the application's icon. */
export function showUnread(
  { sectionService, webNotifications }: Pick<Services, 'sectionService' | 'webNotifications'>,
  count: number,
): void {
  sectionService.setTabStripBadge('messages', count || false);
  webNotifications.setBadge(count);
}
