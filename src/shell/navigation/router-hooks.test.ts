/*
 * Checks where the phone's back button leads. `goBackOnPhone` gets fake services that write each
 * way out into `ways`: "out" for leaving the application, or the address passed to `navigate`. The
 * view model's own `onBackButton` is asked first and can end the matter.
 */
import { expect, test, vi } from 'vitest';
import { BACK } from '../../toolkit';
import { fakeServices } from '../fake-services';
import { goBackOnPhone } from './router-hooks';

// The last row has the same inputs as the second except that `isOwn` is true, so nothing else may
// happen.
test.each<[string, string | undefined, boolean, boolean, string[], boolean?]>([
  ['a view above the first one is left as by its own button', '#tabstrip-condition', true, false, [BACK]],
  ['the first view of a section leads out of the application', undefined, true, false, ['out']],
  ['it doesn’t while something would end with it', undefined, true, false, [], true],
  ['a section without a tab leads back to the one before', undefined, false, false, [BACK]],
  ['a view may have more to do than that', undefined, true, true, []],
])('%s', (_case, previous, hasTabStrip, isOwn, expected, isHeld = false) => {
  const ways: string[] = [];
  const onBackButton = vi.fn(() => isOwn);
  goBackOnPhone(
    fakeServices({
      app: { history: { position: 1 } as never, view: () => ({ hasTabStrip }) as never },
      nativeShell: { leave: () => void ways.push('out') },
      navigation: { navigate: (address) => void ways.push(address) },
      sectionService: { getPreviousView: () => previous },
      viewService: { getCurrentViewModel: () => ({ onBackButton }), holdEnd: () => isHeld },
    }),
  );
  // The count of 1 shows that the view is asked in every case, even if its answer is false.
  expect([ways, onBackButton.mock.calls.length]).toEqual([expected, 1]);
});
