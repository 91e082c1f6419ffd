import { expect, test } from 'vitest';
import { startFeature } from '../shell/notifications/fake-start';
import { registerFeatures } from './features';

test('all features register, and pictures sent into a conversation are read there too', async () => {
  const { reached, send } = startFeature(registerFeatures, {
    imageService: { refreshImages: async () => void reached.push('documents') },
  });
  expect(await send('imageDesktopUpload')).toEqual([['cached images', 'messages', 'documents'], undefined]);
});
