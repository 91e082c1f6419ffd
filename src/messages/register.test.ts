/*
 * Runs `registerMessages` against fake services and then drives what it registered: the push
 * payload types and the handler bound to `running`. The payload tests call `isAnnounced` and
 * `isShown` directly, while the foreground test uses a real `AppState` so that a trigger reaches
 * the bound handler. The last test skips the registration and calls `askAhead` on a
 * `MessagesModule` of its own.
 */
import { expect, test, vi } from 'vitest';
import { fakeServices } from '../shell/fake-services';
import { AppState } from '../shell/hooks/app-state';
import { startFeature } from '../shell/notifications/fake-start';
import { registerMessages } from './register';
import { MessagesModule } from './section/messages-module';

// Vitest hoists this call above the imports, so `register.ts` already gets the replacement. The
// wait for the end of the start then resolves at once, and a refresh can follow within the 50 ms
// that the foreground test allows.
vi.mock('../shell/helpers/later', () => ({ untilStartIsOver: async () => {} }));

// `information_message` and `seenMessages` are registered with `process` only, so a tap opens no
// section. `unreadMessage` is the reverse: it has a section but no `process`, so nothing is
// reached.
test.each([
  ['message', ['messages'], 'messages'],
  ['information_message', ['messages'], undefined],
  ['seenMessages', ['messages'], undefined],
  ['unreadMessage', [], 'messages'],
  ['case', [], undefined],
])('a notification of type "%s" reaches %j, and a tap on it opens %s', async (type, reached, section) => {
  expect(await startFeature(registerMessages).send(type)).toEqual([reached, section]);
});

test.each([
  ['tells of a message', undefined, true],
  ['says nothing of one in a muted group', { isMutedChat: true }, false],
])('a hidden page %s', (_what, groupChat, isAnnounced) => {
  // The id is ignored. An undefined `groupChat` stands for a conversation that isn't a group,
  // which has no muted flag and is therefore announced.
  const getShare = () => ({ groupChat }) as never;
  const { payloadTypes } = startFeature(registerMessages, { shareService: { getShare } });
  expect(payloadTypes.get('message')!.isAnnounced!({ type: 'message', shareId: '1' })).toBe(isAnnounced);
});

// `%5$s` in the title prints the fifth value of the row, `stays`. In the last row
// `acceptVideoCall` is false, so `liesOver` is false whatever is open, and the result depends on
// `isThreadShown` alone.
test.each([
  ['a call', 'a view', ['#photos'], false, true],
  ['a call', 'a conversation in which something is recorded', ['#doctor-thread'], true, true],
  ['a call', 'another conversation', ['#doctor-thread'], false, false],
  ['a call', 'a section', [], false, false],
  ['a message', 'a view', ['#photos'], true, false],
])('%s that is taken in a notice over %s leaves it as it is: %5$s', (what, _where, opened, holdsEntries, stays) => {
  const { payloadTypes } = startFeature(registerMessages, {
    sectionService: { getOpenViews: () => [...opened, '#tabstrip-messages'] },
    viewService: { getCurrentViewId: () => 'other', holdsEntries: () => holdsEntries, registerViews() {} },
  });
  const acceptVideoCall = what === 'a call';
  expect(payloadTypes.get('message')!.isShown!({ type: 'message', shareId: '1', acceptVideoCall })).toBe(stays);
});

// `reads` is the number of refreshes at the second `running` event. The first event refreshes in
// both rows, because `isStartOver` is still undefined then and the check of the current section is
// skipped.
test.each([
  ['the conversations read by themselves', 'messages', 0],
  ['the number on their tab is read', 'profile', 1],
])('at a return %s when the section "%s" is in front', async (_what, currentModuleName, reads) => {
  const appState = new AppState();
  const refresh = vi.fn();
  startFeature(registerMessages, {
    appState,
    messageController: { refresh },
    moduleService: { currentModuleName, register() {} },
  });
  const run = async () => {
    refresh.mockClear();
    appState.trigger('running', {});
    // When no refresh is expected, `waitFor` rejects after 50 ms. The rejection is swallowed so
    // that the count of 0 is returned and compared.
    await vi.waitFor(() => expect(refresh).toHaveBeenCalled(), 50).catch(() => {});
    return refresh.mock.calls.length;
  };
  // Both runs use the same registration, since `isStartOver` lives in its closure. The elements
  // are awaited in order, so the second run starts after the first has ended.
  expect([await run(), await run()]).toEqual([1, reads]);
});

test('the conversations are asked for while the code of their section is on its way, and not later', () => {
  const shareList = { getItems: vi.fn(async () => []) };
  const viewService = { registerViews: () => {} };
  const press = (arrived: object) =>
    new MessagesModule(fakeServices({ shareList, viewService, ...arrived }), {} as never).askAhead();
  // Only this press, without `shareService`, may ask for the list. Nothing is awaited before the
  // count is checked, so `askAhead` has to call `getItems` synchronously.
  press({});
  press({ shareService: {} });
  expect(shareList.getItems).toHaveBeenCalledTimes(1);
});
