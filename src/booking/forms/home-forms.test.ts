/*
 * Checks which search form is chosen and what happens to its answers, including a failed attempt
 * to send them. `show` doesn't wait for the patient's answers, so both tests of the sending wait
 * with `vi.waitFor` for its last effect.
 */
import { expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { offlineError } from '../../shell/requests/request-error';
import { chooseSearchForm, type HomeForm, HomeForms } from './home-forms';

const form = { formName: 'Search', questions: [], patientDetails: { skip: true } };
/**
 * The order matters: a default form of another type comes first, and the default search form
 * stands behind one that isn't the default. Taking the first entry, or the first default, would
 * therefore fail.
 */
const forms: HomeForm[] = [
  { id: 'visit', type: 'visit', isDefault: true, form },
  { id: 'first', type: 'search', isRequired: true, form },
  { id: 'usual', type: 'search', isDefault: true, form },
];

// `slice(0, 2)` removes `usual`, so no search form is the default and the first one is taken.
// `visit` exists, but its type excludes it.
test.each([
  [undefined, forms, 'usual'],
  [undefined, forms.slice(0, 2), 'first'],
  ['first', forms, 'first'],
  ['visit', forms, undefined],
  ['unknown', forms, undefined],
])('who asks for %s gets the form that fits', (id, all, expected) => {
  expect(chooseSearchForm(all, id)?.id).toBe(expected);
});

test('a script of an edition may take over what happens with the answers', async () => {
  // Must not resolve with false, because the form would then open again.
  const sendFormData = vi.fn(async () => true);
  const formAnswers = [{ q: 'What troubles you?', a: 'My back' }];
  const services = fakeServices({
    featureParts: { ready: async () => {} },
    moduleService: { getModuleByName: (() => ({ sendFormData })) as never },
    navigation: { guardSlowPromise: async (work) => void (await work) },
    requests: { getJSON: (async () => forms) as never },
    standaloneMedicalFormService: { start: (async () => ({ formAnswers })) as never },
  });
  await new HomeForms(services).show();
  await vi.waitFor(() => expect(sendFormData).toHaveBeenCalledExactlyOnceWith(forms[2], form, { formAnswers }));
});

test('answers that don’t arrive are asked for again, as they were', async () => {
  const log: unknown[] = [];
  const offline = offlineError();
  const formAnswers = [{ q: 'What troubles you?', a: 'My back' }];
  const postJSON = vi.fn().mockRejectedValueOnce(offline).mockResolvedValue({});
  // This module has no `sendFormData`, so `HomeForms` uses its own steps.
  const services = fakeServices({
    dialogs: { showMessage: async (text) => void log.push(text) },
    featureParts: { ready: async () => {} },
    moduleService: { getModuleByName: (() => ({ reload: () => log.push('partner anew') })) as never },
    navigation: { guardSlowPromise: async (work) => void (await work) },
    page: { isNativeShell: true },
    requests: { getJSON: (async () => forms) as never, postJSON },
    standaloneMedicalFormService: {
      restore: (key) => void log.push(`restored ${key}`),
      start: (async (key: string, { formOptions }: typeof form & { formOptions: object }) => {
        log.push([key, formOptions]);
        return { formAnswers };
      }) as never,
    },
  });
  await new HomeForms(services).show('first');
  await vi.waitFor(() => expect(log).toContain('partner anew'));
  const asked = ['home-first', { canSkip: false }];
  // `restore` has to come before the second start, so that the form opens with the earlier
  // answers. `canSkip` is false because `first` is required.
  expect(log).toEqual([asked, offline, 'restored home-first', asked, 'partner anew']);
  const sent = { id: 'first', form: { formName: 'Search', formImages: [], formAnswers } };
  expect(postJSON.mock.calls).toEqual([
    ['submitHomeForm', sent],
    ['submitHomeForm', sent],
  ]);
});
