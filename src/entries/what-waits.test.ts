// @vitest-environment happy-dom
import 'fake-indexeddb/auto';
import { beforeEach, expect, test, vi } from 'vitest';
import { readIsolation } from '../doctors/search/filters/isolation';
import { updateIsolation } from '../messages/links/isolation';
import { UnsentAnswers } from '../records/reminders/unsent-answers';
import { fakeServices } from '../shell/fake-services';
import { writeCookie } from '../shell/helpers/cookies';
import { AppRequests } from '../shell/links/app-requests';
import { WebPush } from '../shell/notifications/channels/web-push';
import { PayloadQueue } from '../shell/notifications/payload-queue';
import { PayloadTypes } from '../shell/notifications/payloads';
import { RequestError } from '../shell/requests/request-error';
import type { Services } from '../shell/services';
import { forgetLastUser } from '../shell/storage/forget-user';
import { ownedKeys, stored } from '../shell/storage/keys';
import { StorageService } from '../shell/storage/storage-service';
import { Application } from '../toolkit';

/** Unfinished work that a user leaves on the device, and what happens to it when others sign in there. */
interface Waiting {
  leave(services: Services): unknown;
  /** Handles what was left behind, and returns what has happened. */
  start(services: Services): unknown;
  found: Record<Next, unknown[]>;
}

/** Ids of the users who sign in, one after the other, after Ann has left unfinished work on the device. In 'ann again'
 *  she signs in twice, which checks that her work isn't done twice. In 'her account has ended', the device deletes her
 *  data before she signs in, so her work must be gone. */
const visits = { 'ann again': ['ann', 'ann'], 'ben, then ann': ['ben', 'ann'], 'her account has ended': ['ann'] };
type Next = keyof typeof visits;

/** Signs a user in on the device, where the unfinished work of the previous user is still stored. */
function signIn(id: string): Services {
  stored.vemo.write({ id, dates: {} });
  const services = fakeServices({
    app: new Application(),
    // Stays pending, because the page ends before anybody closes the dialog.
    dialogs: { showMessage: () => new Promise(() => {}) },
    page: { isNativeShell: false, storage: localStorage },
    payloadTypes: new PayloadTypes(),
    requests: { postJSON: async () => ({}) as never },
    site: { isOnLine: () => true },
    user: { id },
  });
  services.storageService = new StorageService(services);
  return services;
}

async function openLinks(services: Services, open: (code: string) => unknown): Promise<void> {
  const requests = new AppRequests(services);
  requests.register('join-group', open);
  await requests.handleWaiting();
}

async function press(services: Services, isRunning: boolean): Promise<string[]> {
  const opened: string[] = [];
  services.payloadTypes.register('message', { onTap: ({ shareId }) => void opened.push(shareId!) });
  services.appState.isRunning = isRunning;
  const queue = new PayloadQueue(services);
  if (isRunning) await queue.deliver();
  else queue.add({ type: 'message', shareId: 's1', foreground: false });
  return opened;
}

/** Registers the browser for push notifications. Returns the user and the address of the push service for each
 *  registration that was sent. */
async function register(services: Services): Promise<string[]> {
  const post = vi.spyOn(services.requests, 'postJSON');
  await new WebPush(services, () => {}).connect();
  return post.mock.calls.map(([, subscription]) => `${services.user.id} at ${subscription}`);
}

const unsent = { id: 'd1', person: 'ann', conditionId: 'c', treatmentId: 't', itemId: 'i' } as never;

const everything: Record<string, Waiting> = {
  'a link that failed': {
    leave(services) {
      writeCookie('appRequest-join-group', 'DIABETES');
      return openLinks(services, () => Promise.reject(new RequestError('', 429)));
    },
    async start(services) {
      const opened: string[] = [];
      await openLinks(services, (code) => void opened.push(code));
      return opened;
    },
    found: { 'ann again': [['DIABETES'], []], 'ben, then ann': [[], []], 'her account has ended': [[]] },
  },
  'a notification that was pressed before the page left for the sign-in': {
    leave: (services) => press(services, false),
    start: (services) => press(services, true),
    found: { 'ann again': [['s1'], []], 'ben, then ann': [[], []], 'her account has ended': [[]] },
  },
  'a dose that was taken and not sent': {
    leave: (services) => new UnsentAnswers(services).add(unsent),
    start(services) {
      const answers = new UnsentAnswers(services);
      return answers.all.map((answer) => {
        answers.remove(answer);
        return answer.id;
      });
    },
    found: { 'ann again': [['d1'], []], 'ben, then ann': [[], ['d1']], 'her account has ended': [[]] },
  },
  'a message that was begun': {
    leave: ({ storageService }) => storageService.own(ownedKeys.messageDraft, '_s1').write('My chest hurts'),
    start: ({ storageService }) => storageService.own(ownedKeys.messageDraft, '_s1').take() ?? [],
    found: { 'ann again': ['My chest hurts', []], 'ben, then ann': [[], []], 'her account has ended': [[]] },
  },
  'the choice of a clinic': {
    leave: () => updateIsolation({ assets: { isIsolated: true, groupCode: 'LINDEN' }, doctorId: 'd1' } as never),
    start: () => readIsolation().isIsolatedMode,
    found: { 'ann again': [true, true], 'ben, then ann': [false, true], 'her account has ended': [false] },
  },
  'the registration for notifications': {
    leave: register,
    start: register,
    found: {
      'ann again': [[], []],
      'ben, then ann': [['ben at a new address'], ['ann at a new address']],
      'her account has ended': [['ann at a new address']],
    },
  },
};

beforeEach(() => {
  vi.stubGlobal('vapidPublicKey', 'AAAA');
  let isSubscribed = false;
  const unsubscribe = () => {
    isSubscribed = false;
  };
  const pushManager = {
    getSubscription: async () => (isSubscribed ? { unsubscribe } : null),
    async subscribe() {
      const address = isSubscribed ? 'the old address' : 'a new address';
      isSubscribed = true;
      return address;
    },
  };
  const serviceWorker = { register: async () => ({ active: { state: 'activated' }, pushManager }) };
  vi.stubGlobal('navigator', { serviceWorker });
});

test.each(Object.entries(everything))('%s is hers alone', async (_what, { found, leave, start }) => {
  const results: Record<string, unknown[]> = {};
  for (const [next, people] of Object.entries(visits)) {
    localStorage.clear();
    sessionStorage.clear();
    await leave(signIn('ann'));
    if (next === 'her account has ended') await forgetLastUser();
    results[next] = [];
    for (const person of people) {
      const services = signIn(person);
      results[next].push(await start(services));
      services.storageService.forgetOthers();
    }
  }
  expect(results).toEqual(found);
});
