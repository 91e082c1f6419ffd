/*
 * Exercises three parts of loading the forms: which form is chosen for a type, how a skip token is
 * used up, and how long earlier answers survive. The page values are stubbed as globals, while the
 * notes about a visit live in the storage of the browser tab. Clearing the globals but not the
 * storage therefore imitates a page that opens again in the same tab.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { pageValues } from '../page-values';
import { fakeSignInServices } from '../services';
import { openTestPage } from '../test-page';
import { noteEntries, readFormVisit } from './form-visit';
import { chooseForm, loadLoginForms } from './load-login-forms';
import type { LoginFormDefinition } from './login-form';

afterEach(() => vi.unstubAllGlobals());

const form = (id: string, type: LoginFormDefinition['type'], isDefault = false) => ({ id, type, isDefault });
const forms = [form('1', 'beforeLogin'), form('2', 'beforeLogin', true), form('3', 'afterEssentials')];

// Without an id, the default form 2 wins although form 1 comes first. Id 3 belongs to the other
// type, so the request for it yields nothing rather than falling back to the default.
test.each([
  ['beforeLogin', undefined, '2'],
  ['beforeLogin', '1', '1'],
  ['beforeLogin', '3', undefined],
  ['afterEssentials', '3', '3'],
] as const)('of the type %s and the id %s the form %s is shown', (type, wanted, id) => {
  expect(chooseForm(forms, type, wanted)?.id).toBe(id);
});

test('a token for forms that were answered elsewhere is taken once, and holds when the page opens anew', async () => {
  openTestPage();
  const written: string[] = [];
  // Only writing is imitated. Each entry keeps the part before the first semicolon, so a deleted
  // cookie is noted as its name with an empty value.
  vi.stubGlobal('document', {
    set cookie(text: string) {
      written.push(text.split(';')[0]!);
    },
  });
  const sendRequest = vi.fn(async () => []);
  const openPage = async (token: string) => {
    // Without this reset, the token from the previous opening would make `loadLoginForms` return
    // at once.
    for (const name of ['beforeLoginForm', 'afterEssentialsForm', 'formSkipToken']) vi.stubGlobal(name, undefined);
    const services = fakeSignInServices({
      appRequests: { getAppRequest: (name) => (name === 'form-skip' ? token : '') },
      page: { isNativeShell: false },
      server: { sendRequest: sendRequest as never },
    });
    await loadLoginForms(services);
    // The second call finds `formSkipToken` set and sends nothing, which is why two openings make
    // two requests and not four.
    await loadLoginForms(services);
    return pageValues.formSkipToken;
  };
  // Runs during the first request and proves that both cookies are deleted before it is sent, so a
  // failing request can't bring the token back.
  sendRequest.mockImplementationOnce(async () => {
    expect(written).toEqual(['appRequest-form-id=', 'appRequest-form-skip=']);
    return [];
  });
  // The second opening has no token in its link and takes it from the stored visit. The slash must
  // be encoded, or it would split the last segment of the path.
  expect([await openPage('a/b'), await openPage('')]).toEqual(['a/b', 'a/b']);
  expect(sendRequest.mock.calls).toEqual([['getLoginFormsSkip/en/a%2Fb'], ['getLoginFormsSkip/en/a%2Fb']]);
});

// Entries last for half an hour, so 29 minutes keep them and 31 lose them. With a form id in the
// link, the kind of navigation decides instead: a reload keeps the entries, a fresh opening
// removes them.
test.each([
  ['opens the page anew within half an hour finds', 29, '', 'reload', 'A cough'],
  ['reloads a page whose forms were still on their way finds', 1, 'first-visit', 'reload', 'A cough'],
  ['comes later finds no longer', 31, '', 'navigate', undefined],
  ['opens the link anew doesn’t find', 1, 'first-visit', 'navigate', undefined],
])('whoever %s what was answered before a sign-in', async (_who, minutes, formId, type, reason) => {
  // The clock has to be faked before the entries are noted, so that their age is measured from the
  // same clock that is advanced below.
  vi.useFakeTimers();
  openTestPage();
  vi.spyOn(performance, 'getEntriesByType').mockReturnValue([{ type }] as never);
  noteEntries('first-visit', { reason: 'A cough' });
  vi.advanceTimersByTime(minutes * 60_000);
  const services = fakeSignInServices({
    appRequests: { getAppRequest: (name) => (name === 'form-id' ? formId : '') },
    page: { isNativeShell: false },
    server: { sendRequest: async () => [] as never },
  });
  await loadLoginForms(services);
  expect(readFormVisit().entries?.['first-visit']?.reason).toBe(reason);
  vi.useRealTimers();
});
