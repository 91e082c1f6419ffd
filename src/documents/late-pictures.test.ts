// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { createApp, h } from 'vue';
import { fakeServices } from '../shell/fake-services';
import { FeatureParts } from '../shell/feature-parts';
import { AppState } from '../shell/hooks/app-state';
import { RequestError } from '../shell/requests/request-error';
import { servicesKey } from '../shell/use-services';
import VemoAvatarImage from '../widgets/binders/VemoAvatarImage.vue';
import DocumentPicture from '../widgets/repeaters/DocumentPicture.vue';
import { LatePictures } from './late-pictures';

const picture = (name: string) => `data:image/png;base64,${name.repeat(20)}`;

test('a widget that is there before the documents waits for them', async () => {
  // Does nothing until `load` has run and put the real resolver here.
  let arrive: () => void = () => {};
  const services = fakeServices({ appState: new AppState() });
  services.featureParts = new FeatureParts(services);
  services.featureParts.add('documents', {
    load: () =>
      new Promise((resolve) => {
        // Keeps the resolver outside the promise, so that the test decides when the documents part
        // has loaded.
        arrive = () =>
          resolve((all) =>
            Object.assign(
              all,
              fakeServices({
                imageService: {
                  getAvatarDataUri: () => null,
                  loadAvatarDataUri: async () => picture('face'),
                  getImageThumbnailDataUri: async () => picture('knee'),
                },
              }),
            ),
          );
      }),
  });
  // `LatePictures` looks up `imageService` only after the part is ready, so it can be created
  // before that service has any pictures to give.
  services.pictures = new LatePictures(services);
  const element = document.createElement('div');
  createApp(() => [h(VemoAvatarImage, { avatarId: 'd1-1' }), h(DocumentPicture, { record: { _id: '1' } })])
    .provide(servicesKey, services)
    .mount(element);

  // Lists the addresses in page order, so the avatar's comes before the document's.
  const shown = () => [...element.querySelectorAll('img')].map((image) => image.getAttribute('src'));
  // Both widgets must be seen waiting before `arrive` is called. Otherwise the test would also
  // pass if they had asked only after the part had loaded.
  await vi.waitFor(() => expect(element.querySelector('.vemo-avatar.is-loading')).not.toBeNull());
  expect(element.querySelector('.image-box-loading')).not.toBeNull();
  arrive();
  await vi.waitFor(() => expect(shown()).toEqual([picture('face'), picture('knee')]));
});

test('a picture is missing only when the service says so, and comes when the connection is back', async () => {
  const appState = new AppState();
  // The answers are used up in the order of the calls: the first document gets 0, 401, 429 and
  // then its picture, and the second document gets the 404. An additional request by the first
  // widget would shift them.
  const getImageThumbnailDataUri = vi
    .fn()
    .mockRejectedValueOnce(RequestError.of({ status: 0 }))
    .mockRejectedValueOnce(RequestError.of({ status: 401 }))
    .mockRejectedValueOnce(RequestError.of({ status: 429 }))
    .mockResolvedValueOnce(picture('knee'))
    .mockRejectedValueOnce(RequestError.of({ status: 404 }));
  const services = fakeServices({ appState, pictures: { getImageThumbnailDataUri } });
  const show = (_id: string) => {
    const element = document.createElement('div');
    createApp(() => h(DocumentPicture, { record: { _id } }))
      .provide(servicesKey, services)
      .mount(element);
    return element;
  };
  const knee = show('1');
  // Each round ends with the event that brings the next request, so the third round leads to the
  // fourth call, which succeeds.
  for (const time of [1, 2, 3]) {
    await vi.waitFor(() => expect(getImageThumbnailDataUri).toHaveBeenCalledTimes(time));
    // Gives the rejection time to reach the widget. Without this pause, the next check could pass
    // merely because the failure hasn't been handled yet.
    await new Promise((resolve) => setTimeout(resolve));
    expect(knee.querySelector('.image-missing')).toBeNull();
    appState.trigger('running', {});
  }
  await vi.waitFor(() => expect(knee.querySelector('img')).not.toBeNull());
  // Mounted only now, because an earlier request would take an answer meant for the first
  // document.
  const deleted = show('2');
  await vi.waitFor(() => expect(deleted.querySelector('.image-missing')).not.toBeNull());
});
