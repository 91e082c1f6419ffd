import { afterEach, expect, test, vi } from 'vitest';
import { STORED_UNDER } from '../../platform/private-key/private-key-store';
import { openTestPage } from '../test-page';
import { leadHome } from './lead-home';

afterEach(() => vi.unstubAllGlobals());

const invitation = '/m-login/?noredirect=true&familyInvitationCode=';
const activation = '/m-login/?noredirect=true&profileActivation&userId=';

test.each<[string, string, boolean, { isKeyGone?: string; cookie?: string }?]>([
  ['a bookmark', '/m-login/', true],
  ['a bookmark that was made after a session had ended', '/m-login/?noredirect=true&desktop=1&startMode=book', true],
  ['an ended session', '/m-login/?noredirect=true&desktop=1', false, { isKeyGone: 'false' }],
  ['the questions of a clinic', '/m-login/?noredirect=true', false, { cookie: 'appRequest-form-id=first-visit' }],
  ['an invitation', `${invitation}new`, false],
  ['the invitation by which they came', `${invitation}old&precreationData=%7B%7D`, true],
  ['a profile that waits for its owner', `${activation}8`, false],
  ['their own profile, activated already', `${activation}7&name=Ann`, true],
  ['the link of a mail that has done its work', '/email-verified/123456', true],
  ['the sign-in page of the phone', '/login.en.html', false],
])(
  'who is signed in and comes by %s (%s) is led home: %s',
  async (_what, path, isLedHome, { isKeyGone, cookie = '' } = {}) => {
    openTestPage(`https://app.example${path}`);
    vi.stubGlobal('document', { cookie });
    vi.stubGlobal('addEventListener', () => {});
    const replace = vi.fn();
    vi.stubGlobal('location', Object.assign(new URL(location.href), { replace }));
    Object.entries({ [STORED_UNDER]: 'key', usedInvitation: 'old', vemo: '{"id":7}' }).forEach(([key, value]) => {
      localStorage.setItem(key, value);
    });
    if (isKeyGone) sessionStorage.setItem('isKeyGone', isKeyGone);
    void leadHome();
    expect(replace.mock.calls.length > 0).toBe(isLedHome);
  },
);
