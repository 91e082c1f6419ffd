import { expect, test } from 'vitest';
import { startFeature } from '../shell/notifications/fake-start';
import { registerDocuments } from './register';

test('pictures sent from a computer are read again', async () => {
  const { reached, send } = startFeature(registerDocuments, {
    imageService: { refreshImages: async () => void reached.push('documents') },
    profileRows: [],
  });
  expect(await send('imageDesktopUpload')).toEqual([['cached images', 'documents'], undefined]);
});
