/*
 * Sends the notification of an upload from a computer through the registered handler and expects
 * exactly one refresh of the documents, forced by `true`.
 */
import { expect, test } from 'vitest';
import { startFeature } from '../shell/notifications/fake-start';
import { registerDocuments } from './register';

test('pictures sent from a computer are read again', async () => {
  const { reached, send } = startFeature(registerDocuments, {
    imageService: { refreshImages: async (force) => void reached.push(`documents, anew: ${force}`) },
    profileRows: [],
  });
  expect(await send('imageDesktopUpload')).toEqual([['documents, anew: true'], undefined]);
});
