/*
 * Covers what `AccountForm` adds to a form and what it relies on in `submit`: one attempt at a
 * time, no effect from an attempt that the user has left, and each error shown either beside its
 * field or as a page message. A small form with one field stands in for the real ones, and the
 * promises are settled by hand to control when an answer arrives.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import english from '../../localization/texts/signin/en';
import { Messages } from '../page/messages';
import { fakeSignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import { AccountForm } from './account-form';

beforeEach(() => Object.assign(texts, english, { _language: 'en' }));

class EntryForm extends AccountForm {
  code = '1';
  /**
   * Covers both kinds of refusal. Without `text`, the form takes the wording from `Messages` and
   * then hides the page message; with `text`, it doesn't ask `Messages`.
   */
  protected override readonly refusals = {
    NotAuthorizedException: { field: 'code' },
    CodeMismatchException: { field: 'code', text: () => 'No such code' },
  };

  /**
   * Makes the protected `submit` callable from the tests.
   */
  next(work: () => unknown): Promise<void> {
    return this.submit(work);
  }
}

function createForm() {
  const messages = new Messages(fakeSignInServices({ reports: { trackLoginError: vi.fn() } }));
  return { messages, form: new EntryForm(fakeSignInServices({ messages })) };
}

/** Returns a promise that the test settles itself. */
function createAnswer() {
  let resolve!: (value?: unknown) => void;
  let reject!: (error: unknown) => void;
  // The executor runs at once, so `resolve` and `reject` are assigned before the function returns.
  const promise = new Promise<unknown>((...settle) => {
    [resolve, reject] = settle;
  });
  return { promise, resolve, reject };
}

test('a second press does nothing until the first is answered', async () => {
  const { form } = createForm();
  const answer = createAnswer();
  const send = vi.fn(() => answer.promise);
  const first = form.next(send);
  void form.next(send);
  expect(send).toHaveBeenCalledOnce();
  expect(form.loading).toBe(true);
  answer.resolve();
  await first;
  // The promise is already resolved, so this attempt ends immediately. It shows that the form
  // accepts a new attempt after the first one.
  await form.next(send);
  expect(send).toHaveBeenCalledTimes(2);
  expect(form.loading).toBe(false);
});

test.each(['success', 'failure'])('a late %s reaches nobody who has gone back', async (kind) => {
  const { form, messages } = createForm();
  // `goOn` is what the work returns on success. `submit` would call it to continue, which must not
  // happen after going back.
  const [answer, goOn] = [createAnswer(), vi.fn()];
  const late = form.next(() => answer.promise);
  form.onNavigateBack();
  expect(form.loading).toBe(false);
  // Never settles, so `loading` can become false again only if the late answer wrongly ends this
  // attempt.
  void form.next(() => createAnswer().promise);
  if (kind === 'success') answer.resolve(goOn);
  else answer.reject(new SignInError('NetworkingError'));
  await late;
  expect(goOn).not.toHaveBeenCalled();
  expect(messages.text).toBe('');
  // The late response belongs to the first attempt. The second one is still running, so the button stays busy.
  expect(form.loading).toBe(true);
});

// The columns are the code, the text beside the field and the text on the page. NetworkingError
// has no entry in `refusals`, so it appears on the page.
test.each([
  ['NotAuthorizedException', english.clientUsernameOrPasswordIncorrect, ''],
  ['CodeMismatchException', 'No such code', ''],
  ['NetworkingError', '', english.clientConnectionError],
])('%s is said in one place', async (code, atField, onPage) => {
  const { form, messages } = createForm();
  await form.next(() => Promise.reject(Object.assign(new Error(), { code })));
  expect(form.problemWith('code')).toBe(atField);
  expect(messages.text).toBe(onPage);
  // A refusal applies to the value that was sent, so changing "1" to "2" removes it.
  form.code = '2';
  expect(form.problemWith('code')).toBe('');
});
