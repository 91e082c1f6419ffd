/*
 * Plays the part of scripts inside the page: the tests call or replace the application's global
 * names through page.evaluate, then check what is shown, sent or returned. They first wait until
 * the application has started, because the globals are used straight away. Functions given to
 * evaluate run in the page, so values of the test go in as arguments and results come back
 * serialised. Where source text is given instead, it reaches the globals by their bare names.
 */
import { useEdition } from './support/edition';
import { expect, test } from './support/fixtures';
import { conversationNames, failuresOf, publishedNames } from './support/published-names';
import { untilHome } from './support/sign-in-page';

// Global names that scripts of editions and care protocols use.
// biome-ignore lint/suspicious/noExplicitAny: scripts have no types
type ScriptPage = Record<'vemo' | '$cs' | '$vs' | 'ObservableObject', any>;

test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

test('a script adds a note for a family member and keeps protocols on the device', async ({
  page,
  patient,
  openHome,
}) => {
  // Answers the request here, so that the reply is known and the note doesn't reach the server.
  await page.route('**/api/v1/note/**', (route) => route.fulfill({ json: { _id: 'n1' } }));
  await openHome(page);
  await untilHome(page);

  // Listens before the script sends, because waitForRequest doesn't report earlier requests. It is
  // awaited only after the reply.
  const request = page.waitForRequest('**/api/v1/note/**');
  const reply = await page.evaluate(async () => {
    const { vemo, $cs } = globalThis as unknown as ScriptPage;
    // Stored before the profile changes. The checks below expect the entry to be absent under
    // 'child' and back under the patient's own id.
    await $cs.addToCacheAsync('allProtocols', [{ name: 'Asthma' }]);
    vemo.client.activeProfileService.setId('child');
    // The call answers through a callback, so a promise wraps it and lets evaluate wait for the
    // reply.
    return new Promise((done) => vemo.server.note.add('c/1', { text: 'Better' }, done));
  });
  expect(reply).toEqual({ _id: 'n1' });
  const sent = await request;
  // The slash in the id must arrive as %2F, because 'c/1' left as it is would make two segments of
  // the path.
  expect(new URL(sent.url()).pathname).toBe('/api/v1/note/c%2F1');
  expect(sent.postDataJSON()).toEqual({ text: 'Better' });
  expect(sent.headers()).toMatchObject({
    'content-type': 'application/json; charset=utf-8',
    'x-vemora-profile': 'child',
    'x-vemora-version': expect.any(String),
  });

  const protocols = () =>
    page.evaluate(() => (globalThis as unknown as ScriptPage).$cs.getFromCache('allProtocols', true));
  expect(await protocols()).toBeNull();
  await page.evaluate(
    (id) => (globalThis as unknown as ScriptPage).vemo.client.activeProfileService.setId(id),
    patient.id,
  );
  // Discards what the page holds in memory, so the entry found afterwards comes from something
  // that outlasts the page.
  await page.reload();
  await untilHome(page);
  expect(await protocols()).toEqual([{ name: 'Asthma' }]);
});

test('a script opens a view of its own with the handlers that its markup names', async ({ page, openHome }) => {
  await openHome(page);
  // Scripts of editions run only after the first view is visible.
  await expect(page.locator('#tabstrip-search')).toBeVisible();
  const elementId = await page.evaluate(() => {
    const { vemo, $vs } = globalThis as unknown as ScriptPage;
    // Resolves to an object with a default export, the shape that a dynamic import gives.
    const screen = async () => ({ default: { render: () => 'A letter' } });
    const { view } = $vs.register('letter', '#view-letter', { screen }).viewsById.letter;
    // The handlers are bound before navigateToView opens the view, and afterShow takes two of
    // them.
    view.bind('beforeShow', vemo.hideDatePickers);
    view.bind('afterShow', vemo.showDatePickers);
    view.bind('afterShow', $vs.onViewAfterShow);
    return $vs.navigateToView('letter', {}).elementId;
  });
  expect(elementId).toBe('#view-letter');
  await expect(page.getByText('A letter')).toBeVisible();
});

test('a view that reads for long is covered, and not the way back', async ({ page, openHome }) => {
  await openHome(page);
  await untilHome(page);
  // Scripts of editions run only after the first view is visible.
  await expect(page.locator('#tabstrip-search')).toBeVisible();
  await page.evaluate(() => {
    const { $vs } = globalThis as unknown as ScriptPage;
    const screen = async () => ({ default: { render: () => 'A letter' } });
    // This promise never settles, so the cover has no reason to go away while the test looks for
    // it.
    const onViewBound = () => $vs.showLoading('letter', new Promise(() => {}), 'list');
    $vs.register('letter', '#view-letter', { screen }).navigateToView('letter', { onViewBound });
  });
  await expect(page.locator('#view-letter .loading-list')).toBeVisible();
});

test('a record is found by a name that holds the signs of an address', async ({ control, page, openHome }) => {
  // Holds characters with a meaning of their own in addresses or JSON, such as &, =, +, #, ? and
  // the quotation mark, and a letter outside ASCII. The doubled backslash is a single one in the
  // name.
  const signs = 'Fever 38.5/39? "high" #1 100% \\ &=+ä';
  await control.addRecord('condition', { name: signs, isActive: true });
  await openHome(page);
  await untilHome(page);
  const found = await page.evaluate(async (name) => {
    const { condition } = (globalThis as unknown as ScriptPage).vemo.server;
    const filter = { $and: [{ name }, { isActive: true }] };
    // Compares in the page, so [true] tells two things: exactly one record matched, and its name
    // came back unchanged.
    return (await condition.getWhere(filter, { select: 'name' })).map(
      (record: { name: string }) => record.name === name,
    );
  }, signs);
  expect(found).toEqual([true]);
});

test('a script’s markup becomes a view, bound to its model, and the application uses the functions it replaces', async ({
  page,
  openHome,
}) => {
  await openHome(page);
  await untilHome(page);
  // Scripts of editions run only after the first view is visible.
  await expect(page.locator('#tabstrip-search')).toBeVisible();
  await page.evaluate(() => {
    const { $vs, ObservableObject } = globalThis as unknown as ScriptPage;
    $vs.register('diary', '#view-diary', { title: 'Diary' });
    // Added before navigateToView, so that the element exists when the view opens.
    document.body.insertAdjacentHTML(
      'beforeend',
      '<div id="view-diary"><p data-bind="text: entry"></p><button data-bind="click: add">Add</button></div>',
    );
    const diary = Object.assign(new ObservableObject(), {
      entry: 'Slept well',
      // May refer to diary, because it runs only at the click, when the constant has its value.
      // The change goes through set, and the bound paragraph has to follow it.
      add: () => diary.set('entry', 'Walked'),
    });
    $vs.navigateToView('diary', diary);
  });
  const view = page.locator('#view-diary');
  await expect(view.getByRole('heading', { name: 'Diary' })).toBeVisible();
  await expect(view.getByText('Slept well')).toBeVisible();
  await view.getByRole('button', { name: 'Add' }).click();
  await expect(view.getByText('Walked')).toBeVisible();

  // Given as source text, so that var makes calls a global that later evaluations can read, and
  // the assignments replace the application's globals.
  await page.evaluate(`
    var calls = [];
    openLink = (address) => calls.push(address);
    $ms.submitFeedback = () => calls.push('feedback');
    DEFAULT_SECTION = 'messages';
    $ms.showOptions();
  `);
  await page.getByRole('button', { name: 'Send feedback' }).click();
  await expect.poll(() => page.evaluate('calls')).toEqual(['feedback']);
  await page.evaluate('$ms.goToPrivacyPolicy()');
  // The first entry is 'feedback'; the second comes from the replaced openLink, which notes the
  // address instead of opening it.
  expect(await page.evaluate('calls.length')).toBe(2);
  // DEFAULT_SECTION was replaced above, so this button has to lead to the messages.
  await page.getByRole('button', { name: 'Vemora' }).click();
  await expect(page.locator('#tabstrip-messages')).toBeVisible();
});

test('scripts find the application’s state and lists when their turn comes', async ({ page, openHome }) => {
  // An init script runs before the scripts of the page, so the application finds this object when
  // it starts. The length is noted at the moment of the call, so time zones added later wouldn't
  // count.
  await page.addInitScript(`
    VemoraPatientApp = {
      callUICustomization() {
        zonesAtStart = $local.timezones.length;
      },
    };
  `);
  await openHome(page);
  await untilHome(page);
  await expect.poll(() => page.evaluate('globalThis.zonesAtStart')).toBe(348);
  const state = `[$ms.isInitialized, webNotifications.killed, webNotifications.shouldRegisterForSse()]`;
  expect(await page.evaluate(state)).toEqual([true, false, true]);
  await expect.poll(() => page.evaluate('webNotifications.evtSource?.url')).toMatch(/\/sse\?/);
  await expect(page.locator('#sectionTabStrip > #open-contenthub')).toHaveCount(1);
});

test('every call that documents promise to scripts of editions works', async ({ control, openHome, page }) => {
  await useEdition(page);
  await openHome(page, { hash: '#tabstrip-messages' });
  await expect(page.locator('#open-clinic')).toBeVisible();
  // A locator is resolved at each use, so this one also serves after the page is opened a second
  // time.
  const row = page.locator('.thread-row').filter({ hasText: 'Dr. Anna Weber' }).first();
  await expect(row).toBeVisible();
  expect(await page.evaluate(failuresOf(publishedNames))).toEqual([]);

  // Opens the conversations again, because some of the calls have led elsewhere.
  await openHome(page, { hash: '#tabstrip-messages' });
  await row.click();
  await expect(page.locator('#doctor-thread .message-block').first()).toBeVisible();
  // These names are tried apart from the others, once a conversation is open and its first message
  // is visible.
  expect(await page.evaluate(failuresOf(conversationNames))).toEqual([]);
  // Looks at the reports to the server as well, because an error that the application catches
  // itself need not show in the two lists of failures.
  expect(await control.received('trackClientError')).toEqual([]);
});
