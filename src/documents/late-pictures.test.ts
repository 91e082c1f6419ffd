// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { createApp, h } from 'vue';
import { fakeServices } from '../shell/fake-services';
import { FeatureParts } from '../shell/feature-parts';
import { servicesKey } from '../shell/use-services';
import VemoAvatarImage from '../widgets/binders/VemoAvatarImage.vue';
import DocumentPicture from '../widgets/repeaters/DocumentPicture.vue';
import { LatePictures } from './late-pictures';

const picture = (name: string) => `data:image/png;base64,${name.repeat(20)}`;

test('a widget that is there before the documents waits for them', async () => {
  let arrive: () => void = () => {};
  const services = fakeServices({});
  services.featureParts = new FeatureParts(services);
  services.featureParts.add('documents', {
    load: () =>
      new Promise((resolve) => {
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
  services.pictures = new LatePictures(services);
  const element = document.createElement('div');
  createApp(() => [h(VemoAvatarImage, { avatarId: 'd1-1' }), h(DocumentPicture, { record: { _id: '1' } })])
    .provide(servicesKey, services)
    .mount(element);

  const shown = () => [...element.querySelectorAll('img')].map((image) => image.getAttribute('src'));
  expect(element.querySelector('.vemo-avatar.is-loading')).not.toBeNull();
  expect(element.querySelector('.image-box-loading')).not.toBeNull();
  arrive();
  await vi.waitFor(() => expect(shown()).toEqual([picture('face'), picture('knee')]));
});
