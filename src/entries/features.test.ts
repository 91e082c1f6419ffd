import { expect, test, vi } from 'vitest';
import { fakeServices } from '../shell/fake-services';
import type { SectionModule } from '../shell/navigation/module-service';
import { PayloadTypes } from '../shell/notifications/payloads';
import { registerFeatures } from './features';

function home() {
  const refreshed: string[] = [];
  const modules: Record<string, SectionModule> = {};
  const payloadTypes = new PayloadTypes();
  const services = fakeServices({
    accountActions: { accountRows: [] },
    appRequests: { register: () => {} },
    appState: { bind: () => () => {} },
    cacheService: { invalidate: (key) => void refreshed.push(`cached ${key}`) },
    doctorsBindingService: { processPendingMessage: async () => void refreshed.push('doctor') },
    featureParts: { add: () => {}, ready: async () => {} },
    imageService: { refreshImages: async () => void refreshed.push('documents') },
    moduleService: {
      register(name, module) {
        modules[name] = Object.assign(module, { refresh: () => void refreshed.push(name) });
      },
      getModuleByName: (name: string) => modules[name],
      endRegistration: () => {},
    },
    payloadTypes,
    reports: {
      trackError(error) {
        throw error;
      },
    },
    user: {},
    userStart: { ready: new Promise(() => {}) },
    viewService: { registerViews: vi.fn() },
  });
  registerFeatures(services);
  return { payloadTypes, refreshed };
}

test.each([
  ['message', ['messages'], 'messages'],
  ['information_message', ['messages'], undefined],
  ['seenMessages', ['messages'], undefined],
  ['unreadMessage', [], 'messages'],
  ['case', [], undefined],
  ['doctorStatusChange', ['doctor'], 'profile'],
  ['protocolNotification', ['profile'], undefined],
  ['stripeSubscription', ['profile'], undefined],
  ['imageDesktopUpload', ['cached images', 'messages', 'documents'], undefined],
  ['treatmentReminder', ['reminders'], 'reminders'],
])('a notification of type "%s" reaches %j, and a tap on it opens %s', async (type, reached, section) => {
  const { payloadTypes, refreshed } = home();
  const handler = payloadTypes.get(type)!;
  await handler.process?.({ type, shareId: '1' });
  expect(refreshed).toEqual(reached);
  expect(handler.section).toBe(section);
});
