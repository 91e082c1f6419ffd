import { expect, test, vi } from 'vitest';
import { BACK } from '../../toolkit';
import { fakeServices } from '../fake-services';
import { goBackOnPhone } from './router-hooks';

test.each([
  ['a view above the first one is left as by its own button', '#tabstrip-messages', false, [BACK]],
  ['the first view of a section leads out of the application', undefined, false, ['out']],
  ['a view may have more to do than that', undefined, true, []],
])('%s', (_case, previous, isOwn, expected) => {
  const ways: string[] = [];
  const onBackButton = vi.fn(() => isOwn);
  goBackOnPhone(
    fakeServices({
      nativeShell: { leave: () => void ways.push('out') },
      navigation: { navigate: (address) => void ways.push(address) },
      sectionService: { getPreviousView: () => previous },
      viewService: { getCurrentViewModel: () => ({ onBackButton }) },
    }),
  );
  expect([ways, onBackButton.mock.calls.length]).toEqual([expected, 1]);
});
