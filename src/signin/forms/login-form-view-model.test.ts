/*
 * Submits a form directly through `next`, as the Enter key does, and checks that a visible
 * redirect block stops it. Both the step to the next view and the keeping of the answers must then
 * be left out.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { pageValues } from '../page-values';
import { fakeSignInServices } from '../services';
import { openTestPage } from '../test-page';
import { LoginFormViewModel } from './login-form-view-model';

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['40', true],
  ['90', false],
])('whoever is sent elsewhere at the age of %s can go on by the enter key: %s', async (age, canGoOn) => {
  openTestPage();
  // The redirect shows only above 80: at 40 it stays hidden and the form is submitted, at 90 it
  // blocks.
  const blocks = [
    { type: 'number', id: 'age' },
    { type: 'redirect', condition: { id: 'age', gt: 80 } },
  ];
  vi.stubGlobal('beforeLoginForm', { id: 'f', type: 'beforeLogin', blocks });
  vi.stubGlobal('loginForms', undefined);
  const form = new LoginFormViewModel(fakeSignInServices({ languageService: { userLanguageName: '' } }), 'beforeLogin');
  const goOn = vi.fn();
  form.goOn = goOn;
  form.entries.age = age;
  await form.next();
  expect(goOn).toHaveBeenCalledTimes(canGoOn ? 1 : 0);
  expect(pageValues.loginForms?.length ?? 0).toBe(canGoOn ? 1 : 0);
});
