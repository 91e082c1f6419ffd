// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import type { UserData } from '../user/user-data';
import { startApplication } from './application-start';
import { PageLife } from './page-life';

test('a start goes on if something else reads the user data again meanwhile', async () => {
  const replies: ((data: UserData) => void)[] = [];
  const startNotifications = vi.fn();
  const services = fakeServices({
    accountActions: { prepareLogoutMenu: async () => {}, prepareReadOnlyMode() {} },
    activeProfileService: { isMainProfileActive: () => true },
    app: {},
    moduleService: { modulesLoaded: Promise.resolve() as never },
    nativeShell: { onReady() {}, onPause() {}, onResume() {} },
    page: {},
    reports: { trackError: (error) => expect.fail(String(error)) },
    serviceHooks: {},
    site: { isOnLine: () => true },
    user: {
      id: 'user',
      dates: {},
      customData: {},
      apply() {},
      getRefreshPromise: () => new Promise((resolve) => replies.push(resolve)),
      getUserPrivateData: () => null,
    },
    userStart: { ready: Promise.resolve(), leaveIfReplaced: () => false },
    webNotifications: { start: startNotifications },
  });
  services.pageLife = new PageLife(services, Promise.resolve());
  const customize = vi.fn(async () => {});
  const start = startApplication(services, customize);
  await vi.waitFor(() => expect(replies).toHaveLength(1));
  const later = services.pageLife.takeNews();
  for (const reply of replies) reply({ id: 'user', dates: {} } as UserData);
  await Promise.all([start, later]);
  expect(customize).toHaveBeenCalledOnce();
  expect(startNotifications).toHaveBeenCalledOnce();
});
