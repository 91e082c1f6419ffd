/*
 * Feeds values of the feature flag through `setUrl` and checks which addresses reach `contentUrl`:
 * `https:` passes, `http:` passes only for the local machine, and anything else, even a missing
 * flag, gives an empty text.
 */
import { expect, test } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { ContentHubViewModel } from './content-hub-view-model';

test.each([
  [{ contentHubUrl: 'https://clinic.example/hub?a=1' }, 'https://clinic.example/hub?a=1'],
  [{ contentHubUrl: 'http://localhost:8080/site/' }, 'http://localhost:8080/site/'],
  [{ contentHubUrl: 'http://clinic.example/hub' }, ''],
  [{ contentHubUrl: 'javascript:alert(1)' }, ''],
  [{ contentHubUrl: 'nonsense' }, ''],
  [undefined, ''],
])('of %j the frame gets "%s"', async (flag, address) => {
  const services = fakeServices({
    navigation: { guardSlowPromise: async () => {} },
    user: { getFeatureFlag: async () => flag },
  });
  const hub = new ContentHubViewModel(services);
  await hub.setUrl();
  expect(hub.contentUrl).toBe(address);
});
