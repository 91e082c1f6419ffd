/*
 * Loads the same lists three times, first offline and then online, to show that `PageLists` keeps
 * what it has and repeats only what failed.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { pageValues } from '../page-values';
import { SignInServer } from '../server/sign-in-server';
import { fakeSignInServices } from '../services';
import { openTestPage } from '../test-page';
import { PageLists } from './page-lists';

afterEach(() => vi.unstubAllGlobals());

test('what was missing without a connection is asked for again, and only that', async () => {
  openTestPage();
  for (const name of ['termsData', 'termsConsents', 'patientGendersLoader']) vi.stubGlobal(name, undefined);
  const trackError = vi.fn();
  const lists = new PageLists(
    fakeSignInServices({
      reports: { trackError },
      server: new SignInServer(),
      visitor: { getFeatureFlag: () => undefined },
    }),
  );
  let isOnline = false;
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (request: Request | string) => {
    // The operation is the third part of the path: `/a/b/getAllTerms/en` splits into an empty
    // string, `a`, `b`, `getAllTerms` and `en`, and index 3 is taken.
    const path = new URL(request instanceof Request ? request.url : request).pathname.split('/')[3]!;
    asked.push(path);
    if (path === 'getAllTerms' && !isOnline) throw new TypeError('Failed to fetch');
    if (path === 'getConsentsTexts') return new Response('', { status: 500 });
    return new Response(path === 'getAllTerms' ? '[{"title":"Terms"}]' : '{"propertyTags":[{"id":1,"name":"Female"}]}');
  });

  await expect(lists.load()).rejects.toMatchObject({ code: 'NetworkingError' });
  isOnline = true;
  await lists.load();
  expect(pageValues.termsData).toEqual([{ title: 'Terms' }]);
  // Each refusal with status 500 is reported once and doesn't reject `load`. The lost connection
  // is not reported but thrown.
  expect(asked.filter((path) => path === 'getConsentsTexts').length).toBe(trackError.mock.calls.length);
  asked.length = 0;
  await lists.load();
  // Terms and genders are kept by now, so just the refused texts are requested again.
  expect(asked).toEqual(['getConsentsTexts']);
});
