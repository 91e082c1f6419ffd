/*
 * Checks how `ProtocolTabViewModel.load` behaves when calls overlap, the connection fails or the
 * person changes midway. The fakes share one `state` object, which the tests change between calls,
 * and their short waits let a second `load` begin before the first has finished.
 */
import { expect, test, vi } from 'vitest';
import { fakeServices } from '../../../shell/fake-services';
import { wait } from '../../../shell/helpers/wait';
import type { InstalledProtocol } from '../model/installed-protocol';
import { ProtocolTabViewModel } from './protocol-tab-view-model';

/** Makes the tab's view model with a fake service, where each person has installed protocols of their own. Every
 *  response takes a moment. */
function openTab() {
  const state = { person: 'martha', isOffline: false };
  const installed = new Map<string, InstalledProtocol>();
  const installTabProtocol = vi.fn(async () => {
    // The person is read before the wait, so a later switch doesn't change for whom this installs.
    const { person } = state;
    await wait(1);
    const protocol = { _id: `of ${person}`, protocolKey: 'back' } as InstalledProtocol;
    installed.set(person, protocol);
    return protocol;
  });
  const services = fakeServices({
    activeProfileService: { getId: () => state.person },
    cacheService: { isUnread: () => state.isOffline },
    protocolService: {
      getInstalledProtocols: async () => {
        const protocol = installed.get(state.person);
        await wait(1);
        return protocol && !state.isOffline ? [protocol] : [];
      },
      installTabProtocol,
      // This needs no `onViewShown`, because the view model is never the current one here.
      prepareProtocol: async (protocol) => ({ protocol, dispose: () => {} }) as never,
    },
    user: { id: 'martha' },
    viewService: { getCurrentViewModel: () => undefined },
  });
  const vm = new ProtocolTabViewModel(services, { key: 'back', name: 'Back', icon: '' }, () => {});
  return { installTabProtocol, shown: () => vm.open?.protocol._id, state, vm };
}

test('two presses on a tab install its app once, and without a connection it stays open', async () => {
  const { installTabProtocol, shown, state, vm } = openTab();
  await Promise.all([vm.load(), vm.load()]);
  expect(installTabProtocol).toHaveBeenCalledOnce();
  state.isOffline = true;
  // The list is now empty and unread, so `load` fails, but the open protocol keeps
  // `hasLoadingError` false.
  await vm.load();
  expect([shown(), vm.hasLoadingError]).toEqual(['of martha', false]);
});

test('a tab never shows the app of another member of the family', async () => {
  const { shown, state, vm } = openTab();
  await vm.load();
  state.person = 'sofie';
  const loading = vm.load();
  // `load` closes the other person's protocol before its first `await`, so this holds at once.
  expect(shown()).toBeUndefined();
  state.person = 'martha';
  // The second call takes over `#loadingFor`, so the earlier one neither installs nor shows
  // anything.
  await Promise.all([loading, vm.load()]);
  expect(shown()).toBe('of martha');
});
