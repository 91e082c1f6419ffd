// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { createApp, h, nextTick, reactive, withDirectives } from 'vue';
import { config, shippedConfiguration } from '../../config';
import { installTexts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import { servicesKey } from '../../shell/use-services';
import { type AudioSource, vVemoAudioSource } from './audio-source';
import { dateText, localText } from './shown-texts';
import VemoAvatarImage from './VemoAvatarImage.vue';

/**
 * Even a name of one letter gives 22 + 20 = 42 characters, which is above the 40 that
 * `avatarOfData` requires of a picture whose id has no hyphen.
 */
const face = (name: string) => `data:image/png;base64,${name.repeat(20)}`;

/** Mounts an avatar. Its pictures arrive when the test calls `answer`. */
function showAvatar(avatarId: string, held: Record<string, string> = {}) {
  // Requests are kept by id, so a test can settle them in any order, or leave one open.
  const answers = new Map<string, (dataUri?: string) => void>();
  const services = fakeServices({
    pictures: {
      getAvatarDataUri: (id) => held[id] ?? null,
      loadAvatarDataUri: (id) =>
        new Promise((resolve, reject) =>
          answers.set(id, (dataUri) => (dataUri === undefined ? reject(new Error('offline')) : resolve(dataUri))),
        ),
    },
  });
  // The render function reads this reactive object, so assigning another `avatarId` passes a new
  // prop to the mounted avatar.
  const person = reactive({ avatarId });
  const element = document.createElement('div');
  createApp(() => h(VemoAvatarImage, person))
    .provide(servicesKey, services)
    .mount(element);
  // Gives the address of the picture or, if there is no `img` or it has no `src`, the state named
  // in the class after "is-".
  const shown = () =>
    element.querySelector('img')?.getAttribute('src') ?? element.firstElementChild!.className.split('is-')[1];
  // Without `dataUri` the request fails. The id must have been requested already, otherwise there
  // is no function to call. The timer lets the promise callbacks and the rendering that follows
  // them finish.
  const answer = async (id: string, dataUri?: string) => {
    answers.get(id)!(dataUri);
    await new Promise((resolve) => setTimeout(resolve));
  };
  return { person, shown, answer };
}

// The hyphen decides about short data: "data:" is nobody's picture for "u1" but an empty one for
// "u-1", and the 24 characters of the small GIF count as a picture for the same reason.
test.each([
  ['an address', face('a'), {}, face('a')],
  ['a web address', 'https://host.example/a.png', {}, 'https://host.example/a.png'],
  ['a picture on the device', 'u-1', { 'u-1': face('b') }, face('b')],
  ['someone who never had a picture', 'u1', { u1: 'data:' }, 'nobody'],
  ['a picture that is empty', 'u-1', { 'u-1': 'data:' }, 'picture'],
  ['a very small picture', 'u-1', { 'u-1': 'data:image/gif;base64,R0' }, 'data:image/gif;base64,R0'],
  ['no id', '', {}, 'nobody'],
  ['a picture that the device lacks', 'u-1', {}, 'unseen'],
])('avatar of %s', (_, id, held, expected) => {
  expect(showAvatar(id, held).shown()).toBe(expected);
});

test('an avatar that can’t be loaded gives way to the figure', async () => {
  const { shown, answer } = showAvatar('u-1');
  await nextTick();
  await answer('u-1');
  expect(shown()).toBe('nobody');
});

test('a late avatar never shows the face of someone else', async () => {
  const { person, shown, answer } = showAvatar('anna-1');
  await nextTick();
  // Two requests are open from here on. The answer for "anna-1" comes first but belongs to the
  // previous person, so the avatar must stay in its loading state.
  person.avatarId = 'otto-2';
  await nextTick();
  await answer('anna-1', face('anna'));
  expect(shown()).toBe('loading');
  await answer('otto-2', face('otto'));
  expect(shown()).toBe(face('otto'));

  person.avatarId = '';
  await nextTick();
  expect(shown()).toBe('nobody');
});

test('dates and texts are written in the user’s language', () => {
  Object.assign(config, shippedConfiguration);
  installTexts(homeTable('de'));
  // Months count from 0, so 3 is April. The date is midnight in local time, so the expected day
  // doesn't depend on the time zone of the machine.
  const date = new Date(2024, 3, 2).toISOString();
  expect([dateText(date, 'FORMAT7'), dateText(date, 'yyyy/M'), dateText(null, 'FORMAT7')]).toEqual([
    '02. Apr 2024',
    '2024/4',
    'N/A',
  ]);
  // A text without language marks is returned as it is, and a missing one becomes an empty text.
  expect([localText('en: Heart, de: Herz'), localText('Heart'), localText(undefined)]).toEqual(['Herz', 'Heart', '']);
});

test('a participant of a call attaches its sound again whenever it changes, also when it ends', async () => {
  const attached: unknown[] = [];
  const participant = reactive({
    audioStream: 'first' as string | null,
    // Records the value at the moment of the call. The first entry comes from mounting, because
    // the directive's watcher runs immediately.
    setAudioStream() {
      attached.push(this.audioStream);
    },
  });
  const page = createApp({
    render: () => withDirectives(h('audio'), [[vVemoAudioSource, participant as AudioSource, 'audioStream']]),
  });
  page.mount(document.createElement('div'));
  participant.audioStream = 'second';
  await nextTick();
  participant.audioStream = null;
  await nextTick();
  // Unmounting stops the watcher, so "after" must not show up in the list.
  page.unmount();
  participant.audioStream = 'after';
  await nextTick();
  expect(attached).toEqual(['first', 'second', null]);
});
