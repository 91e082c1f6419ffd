/*
 * Checks which typed signatures count as the person's name, and that a refused one is neither
 * stored nor reported through `done`.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import english from '../../localization/texts/signin/en';
import { fakeSignInServices } from '../services';
import { AcceptTermsViewModel } from './accept-terms-view-model';

beforeEach(() => Object.assign(texts, english, { _language: 'en' }));

// The first three differ from the full name only in spaces, case, or accents written as separate
// combining characters.
test.each([
  ['Zoë  Müller-Smith ', ''],
  ['zoë müller-smith', ''],
  ['Zoe\u0308 Mu\u0308ller-Smith', ''],
  [' ', english.clientSignTermsEmptySignature],
  ['Zoë Müller', english.clientSignTermsIncorrectSignature],
])('"%s" as the signature of Zoë Müller-Smith', async (signature, problem) => {
  const updateSignatureData = vi.fn();
  const services = fakeSignInServices({});
  Object.assign(services, { signUp: { current: { updateSignatureData } } });
  const terms = { title: 'Terms of use', name: 'terms', language: 'en', priority: 1 };
  const model = new AcceptTermsViewModel(services, { fullName: 'Zoë Müller-Smith', terms });
  const done = vi.fn();
  // This handler sets no `until`, so `onAccept` has nothing to wait for.
  model.bind('done', done);
  model.signature = signature;
  await model.onAccept();
  expect(model.problemWith('signature')).toBe(problem);
  expect(done).toHaveBeenCalledTimes(problem ? 0 : 1);
  expect(updateSignatureData).toHaveBeenCalledTimes(problem ? 0 : 1);
});
