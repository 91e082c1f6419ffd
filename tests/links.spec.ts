/*
 * Follows links into the application and checks the place where each ends, for patients who are
 * signed in, have to sign in or are new. On the web a link is an address to open; on a phone it is
 * raised as an event in the running application. A table pairs links with functions that find
 * their target on a given page, and one test walks through it. The others cover links that meet a
 * start, a new account, a lost answer or an unknown target.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, test } from './support/fixtures';
import { insideThePhone, raiseOnPhone } from './support/phone';
import { beginAccount, signIn } from './support/sign-in-page';

/**
 * The parameters are kept apart from the path because a phone receives them as an object, whereas
 * the web gets them as a query.
 */
interface Link {
  path: string;
  params?: Record<string, string>;
}

const thread = (page: Page) => page.locator('#doctor-thread');
const inThread = (name: RegExp) => (page: Page) => thread(page).getByRole('heading', { name });
/**
 * The same heading may exist in several views, so hidden ones are left out before the first is
 * taken.
 */
const doctor = (name: RegExp) => (page: Page) => page.getByRole('heading', { name }).locator('visible=true').first();
const view = (id: string) => (page: Page) => page.locator(`#${id}`);

/** Links that the site hands out, and the place to which each leads. `SHARE` stands for the id of the conversation with
 *  Dr. Martin. */
const links: [link: Link, target: (page: Page) => Locator][] = [
  [{ path: '/viewdoctor/x/WEBER' }, inThread(/Anna Weber/)],
  // Dr. Papas hasn't accepted the patient yet.
  [
    { path: '/viewdoctor/x/PAPAS' },
    (page) => view('found-verified-doctor')(page).getByText('Request sent', { exact: true }),
  ],
  [
    { path: '/viewdoctor/x/WEBER', params: { appointment_id: 'apt-7', subView: 'welcome_screen' } },
    view('waiting-room'),
  ],
  [{ path: '/app-request/open-share/SHARE' }, inThread(/Paul Martin/)],
  [{ path: '/app-request/join-group/DIABETES' }, inThread(/./)],
  [{ path: '/app-request/code-connect/PETROV' }, inThread(/Ivan Petrov/)],
  [{ path: '/app-request/open-unread-messages/1' }, view('tabstrip-messages')],
  [{ path: '/app-request/new-case/campaign/skin-check' }, view('select-patient')],
  [{ path: '/app-request/add-voucher/HEALTH-5' }, view('user-voucher')],
];

test('each link leads to its place, one after another', async ({ page, control, openHome, isMobile }) => {
  test.slow();
  const shares = await control.records('share');
  // Searches the whole doctor of each share as text, so it doesn't matter which field holds the
  // name. A name that isn't found makes the test fail here.
  const idOf = (name: string) => shares.find((share) => JSON.stringify(share.associatedDoctor).includes(name))!._id;
  // Five minutes from now, calculated at each run, so that the appointment is still to come. The
  // link finds it by "apt-7", which is od_id and not aptId.
  const aptDate = new Date(Date.now() + 5 * 60_000).toISOString();
  await control.changeRecord('share', idOf('Weber'), {
    ordavioAppointments: [{ aptId: '1', od_id: 'apt-7', aptDate }],
  });
  if (isMobile) {
    await insideThePhone(page);
    await openHome(page);
  }
  for (const [{ path, params = {} }, target] of links) {
    // Only the path of the shared conversation contains the placeholder; the others pass
    // unchanged.
    const address = path.replace('SHARE', idOf('Martin'));
    // On a phone, the application is already open. On the web, a link opens a new page.
    if (isMobile) await raiseOnPhone(page, 'openAppLink', { path: address, params });
    else await page.goto(control.openAddress(`${address}?${new URLSearchParams(params)}`));
    // The address is given as the message, so a failure in the loop tells which link it was.
    await expect(target(page), address).toBeVisible({ timeout: 30_000 });
  }
});

test('a link that starts the phone’s application offers to link the account of the booking platform', async ({
  page,
  control,
  openHome,
  isMobile,
}) => {
  test.skip(!isMobile, 'only the phone gets such links');
  // The account travels as JSON in Base64. At the end, the profile must contain the same two
  // fields, with 7 still a number.
  const ordavio = btoa(JSON.stringify({ site: 'clinic.example', user: 7 }));
  await insideThePhone(page);
  // Raises the link while the document is only starting, before the scripts of the page run. The
  // application must still follow it once it is ready.
  await page.addInitScript(
    (link) =>
      (window as unknown as { phone: { raise(name: string, data: object): void } }).phone.raise('openAppLink', link),
    { path: '/viewdoctor/x/WEBER', params: { ordavio } },
  );
  const questions: string[] = [];
  // Without a listener, Playwright would dismiss each dialog, and the accounts would not be
  // linked. The texts are collected because the last one tells the outcome.
  page.on('dialog', (dialog) => {
    questions.push(dialog.message());
    void dialog.accept();
  });
  await openHome(page);
  await expect.poll(() => questions.at(-1), { timeout: 30_000 }).toBe('Your accounts have been linked.');
  await expect(inThread(/Anna Weber/)(page)).toBeVisible();
  const [profile] = await control.records('profile');
  expect(profile).toMatchObject({ ordavio: [{ site: 'clinic.example', user: 7 }] });
});

test('a visitor who signs up first comes where the link leads', async ({ page, control, isMobile }) => {
  const path = '/viewdoctor/x/PAPAS';
  if (isMobile) {
    await insideThePhone(page);
    await page.goto('m/index.html');
    // On a phone, the visitor has to be at the sign-in page before the link comes. On the web, the
    // link itself is the first address.
    await page.waitForURL('**/m/login.en.html');
    await raiseOnPhone(page, 'openAppLink', { path, params: {} });
  } else await page.goto(path);
  const profile = await beginAccount(page, control);
  await profile.getByLabel('First name').fill('Ada');
  await profile.getByRole('checkbox').check();
  await profile.getByRole('button', { name: 'Create account' }).click();
  await expect(doctor(/Irene Papas/)(page)).toBeVisible({ timeout: 30_000 });
});

test.describe('on one size', () => {
  test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

  test('somebody who has to sign in first comes where the link leads', async ({ page, patient }) => {
    await page.goto('/viewdoctor/x/WEBER');
    await signIn(page, patient);
    await expect(inThread(/Anna Weber/)(page)).toBeVisible();
  });

  test('a case of a campaign is there once, whatever is lost and corrected on the way', async ({ page, control }) => {
    await page.goto(control.openAddress('/app-request/new-case/campaign/skin-check'));
    await page.locator('#select-patient').getByRole('button', { name: /Sofie/ }).click();
    const text = page.locator('#new-message').getByRole('textbox');
    await text.fill('Is this mole dangeros?');
    const send = page.locator('#new-message').getByRole('button', { name: 'Send' });
    const message = page.getByRole('alertdialog');
    const read = () => message.getByRole('button', { name: 'OK', exact: true }).click();
    // The first attempt is lost, and the patient merely sees a message.
    await control.disturb('campaign/skin-check', { drop: true });
    await send.click();
    await read();
    // This time the answer is lost after the request was handled, so the case exists but the page
    // doesn't know it. The lookup fails three times as well, which keeps the page from finding
    // out.
    await control.disturb('campaign/skin-check', { after: true, drop: true });
    await control.disturb('message/where', { status: 504, times: 3 });
    await send.click();
    await read();
    await text.fill('Is this mole dangerous?');
    // The double click checks that two quick presses don't create two cases.
    await send.dblclick();
    await expect(message).toContainText('What you sent first has arrived after all');
    await page.goBack();
    // The message has only one button, so the Tab key moves the focus out of it. Escape must still close it.
    await page.keyboard.press('Tab');
    await page.keyboard.press('Escape');
    // The text with the mistake is what arrived first, so the conversation must show it and not
    // the corrected one.
    await expect(thread(page).getByRole('article').getByText('Is this mole dangeros?')).toBeVisible();
    await thread(page).getByRole('link', { name: 'Messages' }).click();
    await expect(page.locator('#tabstrip-messages')).toBeVisible();
    // Send was clicked four times, counting the double click as two, but exactly two requests may
    // have come to the campaign.
    expect(await control.received('api/v1/campaign')).toHaveLength(2);
  });

  // Each entry becomes a test of its own, with the middle text as its name.
  for (const [link, kind, text] of [
    ['code-connect/NOBODY', 'a doctor’s code that nobody has', 'There was a problem while connecting.'],
    [
      'open-share/5f',
      'somebody else’s conversation',
      'This conversation was deleted, or it belongs to another account.',
    ],
  ])
    test(`${kind} is told`, async ({ page, control }) => {
      await page.goto(control.openAddress(`/app-request/${link}`));
      await expect(page.getByText(text!)).toBeVisible();
    });
});
