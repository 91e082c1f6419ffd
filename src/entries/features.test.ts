// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { startFeature } from '../shell/notifications/fake-start';
import { registerFeatures } from './features';

test('all features register, and pictures sent into a conversation are read there too', async () => {
  const { reached, send } = startFeature(registerFeatures, {
    imageService: { refreshImages: async () => void reached.push('documents') },
  });
  const [places] = await send('imageDesktopUpload');
  // `arrayContaining` ignores the order and any further places. `documents` can come only from the
  // fake `refreshImages` above.
  expect(places).toEqual(expect.arrayContaining(['messages', 'documents']));
});
