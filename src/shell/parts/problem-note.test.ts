// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { createApp } from 'vue';
import { texts } from '../../localization';
import { fakeServices } from '../fake-services';
import { servicesKey } from '../use-services';
import ProblemNote from './ProblemNote.vue';

test('the sign-in learns whose session was over when the note appeared', () => {
  const signInAgain = vi.fn();
  const before = {} as never;
  const user = { getUserPrivateData: () => before };
  const note = createApp(ProblemNote, { text: texts.sessionExpiredError });
  const page = document.createElement('div');
  note.provide(servicesKey, fakeServices({ user, userStart: { signInAgain } })).mount(page);
  // Swapped after mounting: a note that asked for the data only on the press would hand over this
  // new object.
  user.getUserPrivateData = () => ({}) as never;
  page.querySelector('button')!.click();
  // Both objects are empty, so only a comparison by identity, as toBe makes, can tell them apart.
  expect(signInAgain.mock.lastCall![0]).toBe(before);
});
