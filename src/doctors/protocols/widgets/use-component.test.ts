/*
 * Checks the storage key that `useComponent` builds from the person shown, the protocol's key, the
 * widget and the component's id.
 */
import { expect, test } from 'vitest';
import { createApp } from 'vue';
import { fakeServices } from '../../../shell/fake-services';
import { servicesKey } from '../../../shell/use-services';
import { openProtocolKey } from '../show/open-protocol-key';
import { useComponent } from './use-component';

test.each([
  ['the account holder before the family was looked at', null, 'martha_diary_ProtocolForm_habits'],
  ['the account holder', 'martha', 'martha_diary_ProtocolForm_habits'],
  ['her daughter', 'sofie', 'sofie_diary_ProtocolForm_habits'],
])('what the device keeps of an app belongs to one person: %s', (_, person, key) => {
  // With null as the active profile, the key has to start with the account holder's id instead.
  const services = fakeServices({ activeProfileService: { getId: () => person }, user: { id: 'martha' } });
  const app = createApp({}).provide(servicesKey, services);
  app.provide(openProtocolKey, { addStartable: () => () => {}, protocol: { meta: { key: 'diary' } } } as never);
  // `inject` works outside a component's setup only within `runWithContext`, which gives access to
  // what the app provides above.
  const { getUniqueId } = app.runWithContext(() => useComponent({ componentId: 'habits' }, () => {}));
  expect(getUniqueId('ProtocolForm')).toBe(key);
});
