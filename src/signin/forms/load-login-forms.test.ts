import { afterEach, expect, test, vi } from 'vitest';
import { pageValues } from '../page-values';
import { fakeSignInServices } from '../services';
import { openTestPage } from '../test-page';
import { chooseForm, loadLoginForms, repeatRequests } from './load-login-forms';
import type { LoginFormDefinition } from './login-form';

afterEach(() => vi.unstubAllGlobals());

const form = (id: string, type: LoginFormDefinition['type'], isDefault = false) => ({ id, type, isDefault });
const forms = [form('1', 'beforeLogin'), form('2', 'beforeLogin', true), form('3', 'afterEssentials')];

test.each([
  ['beforeLogin', undefined, '2'],
  ['beforeLogin', '1', '1'],
  ['beforeLogin', '3', undefined],
  ['afterEssentials', '3', '3'],
] as const)('of the type %s and the id %s the form %s is shown', (type, wanted, id) => {
  expect(chooseForm(forms, type, wanted)?.id).toBe(id);
});

test('a token for forms that were answered elsewhere is used once, and again when the language changes', async () => {
  openTestPage();
  for (const name of ['beforeLoginForm', 'afterEssentialsForm', 'formSkipToken']) vi.stubGlobal(name, undefined);
  const written: string[] = [];
  vi.stubGlobal('document', {
    set cookie(text: string) {
      written.push(text.split(';')[0]!);
    },
  });
  const sendRequest = vi.fn(async () => {
    expect(written).toEqual(['appRequest-form-id=', 'appRequest-form-skip=']);
    return [];
  });
  const services = fakeSignInServices({
    appRequests: { getAppRequest: (name) => (name === 'form-skip' ? 'a/b' : '') },
    page: { isNativeShell: false },
    server: { sendRequest: sendRequest as never },
  });
  await loadLoginForms(services);
  await loadLoginForms(services);
  expect(sendRequest).toHaveBeenCalledExactlyOnceWith('getLoginFormsSkip/en/a%2Fb');
  expect(pageValues.formSkipToken).toBe('a/b');
  repeatRequests();
  expect(written.slice(2)).toEqual(['appRequest-form-skip=a%2Fb']);
});
