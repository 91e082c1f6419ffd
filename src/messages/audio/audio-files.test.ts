/*
 * Checks the player address that `AudioFiles` builds from the user, the message and its first
 * image, using fake services.
 */
import { expect, test } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { AudioFiles } from './audio-files';

const audio = { _id: 'a1', images: [{ _id: 'f1', name: 'my voice?.mp3' }], audioDuration: 5 };

// A slash in the key must become `%2F`, or it would split the path. Without a key, `_` keeps the
// later parts in position.
test.each([
  ['key/of 7', '/api/v1/audioFile/7/a1/f1/key%2Fof 7/my voice%3F.mp3'],
  [undefined, '/api/v1/audioFile/7/a1/f1/_/my voice%3F.mp3'],
])('with the private key %s a voice message is at %s', (key, address) => {
  const services = fakeServices({
    requests: { apiUrl: (path) => `/api/v1/${path}` },
    user: { id: '7', getUserPrivateKey: () => key },
  });
  expect(new AudioFiles(services).addressOf(audio)).toBe(address);
});
