import { expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { MessagesViewModel } from './messages-view-model';

test.each<[string, unknown, string, boolean]>([
  ['with its flag', true, '', true],
  ['on an Android phone', true, 'android', true],
  ['never on an iPhone', true, 'ios', false],
  ['not without its flag', undefined, '', false],
  ['not when the flag is off', false, '', false],
])('the symptom checker can be opened from the list %s', async (_when, flag, system, isShown) => {
  const getFeatureFlag = vi.fn().mockResolvedValue(flag);
  const list = new MessagesViewModel(
    fakeServices({
      nativeShell: { device: { system } as never },
      page: { isNativeShell: Boolean(system) },
      user: { getFeatureFlag },
      verifiedDoctorService: { getCurrentCountry: () => 'bg', events: { bind: () => () => {} } as never },
    }),
  );
  await list.readSettings();
  expect([list.showBotOnMessages, getFeatureFlag.mock.lastCall]).toEqual([isShown, ['showBotOnMessages']]);
});
