/*
 * Tests the patient's conditions with their symptoms and notes: adding, ending, repeating and
 * deleting them, and finding the way between the list and one condition. Each test gets a service
 * of its own with known records, so the names and counts in the checks follow from that setup.
 * `#tabstrip-condition-view` shows one condition and `#tabstrip-condition` the list. Many tests
 * refuse or delay a request, or change a record behind the page's back. They then compare the page
 * with the service's records.
 */
import type { Locator } from '@playwright/test';
import type { Condition } from '../src/records';
import { Control } from './support/control';
import { test as base, expect } from './support/fixtures';

const test = base.extend({
  // Replaces the shared fixture, so that a test starts with two active conditions, forty past ones
  // and two symptoms. Tests that count rows or skip the first symptoms depend on these numbers.
  control: async ({ baseURL }, use) => {
    const illnesses = { active: 2, past: 40, symptoms: 2 };
    await use(await Control.start(new URL(baseURL!).origin, { illnesses }));
  },
});
test.skip(({ isMobile }) => !isMobile, 'the size of the page makes no difference');

test('a condition with a symptom and a note is added, ended, back again and deleted', async ({
  page,
  control,
  openHome,
}) => {
  const conditions = async () => (await control.records('condition')) as unknown as Condition[];
  // Asks the service and not the page, and keeps ended records, so that repeated occurrences under
  // one name can be told apart.
  const find = async (name: string) => (await conditions()).filter((condition) => condition.name === name);
  const press = (name: string | RegExp) => page.getByRole('button', { name }).click();
  const shown = page.locator('#tabstrip-condition-view');
  await openHome(page, { hash: '#tabstrip-condition' });
  await expect(shown.getByRole('heading', { name: 'Condition 1' }).first()).toBeVisible();
  await shown.getByRole('button', { name: 'Conditions' }).click();
  const list = page.locator('#tabstrip-condition');
  await list.getByRole('button', { name: 'Add condition' }).click();

  await page.getByLabel('Search for condition...').fill('bronch');
  await page.getByText('Acute bronchitis').click();
  await press('Next');
  await page.locator('#create-condition-symptoms').getByText('Add a symptom').click();
  // The name contains markup that would run a script if it were inserted as such. It must later
  // appear letter by letter as text.
  await page.getByLabel('Search for a symptom...').fill('Rattle <img src=x onerror=alert(1)>');
  await press(/^Add just/);
  await press('Next');
  // The first attempt to store the condition is refused. The entries must survive this, because
  // the same button is then pressed again without filling in anything.
  await control.disturb('createFullCondition', { status: 500 });
  const finish = page.locator('#create-condition-treatments').getByRole('button', { name: 'Done' });
  await finish.click();
  await press(/^OK$/);
  await finish.click();
  await expect(shown.getByRole('heading', { name: 'Acute bronchitis' }).first()).toBeVisible();
  await expect(shown.getByText('Rattle <img src=x onerror=alert(1)>', { exact: true })).toBeVisible();
  // Exactly one record: the refused attempt has left none, and the repetition hasn't created a
  // duplicate.
  expect(await find('Acute bronchitis')).toHaveLength(1);

  await shown.locator('ion-segment-button', { hasText: 'Notes' }).click();
  await press('Add a note');
  await page.getByLabel('Type your note...').fill('Worse at night');
  // Storing the note fails once, and the route below also blocks the way of asking what became of
  // it.
  await control.disturb('note/', { status: 500 });
  // The page can't find out either whether the service has stored the note.
  await page.route('**/condition/where/**', (route) => route.fulfill({ status: 404 }));
  await press('Save');
  await press(/^OK$/);
  // The text stays in its field after the failure, so the patient can save it without typing it
  // again.
  await expect(page.getByLabel('Type your note...')).toHaveValue('Worse at night');
  await press('Save');
  await expect(shown.getByText('Worse at night', { exact: true })).toBeVisible();
  // Lifted only after the second attempt, which therefore has to succeed without that request.
  await page.unroute('**/condition/where/**');

  await shown.getByRole('button', { name: 'More actions' }).click();
  await press('No longer observed');
  // The condition began today, so it can't have ended yesterday.
  await expect(page.getByLabel('Yesterday')).toHaveCount(0);
  await press('Done');
  // An ended condition moves to the group of past ones and can be opened from there.
  const past = list.locator('#oldConditionsGroup').getByRole('listitem').filter({ hasText: 'Acute bronchitis' });
  await past.click();
  await expect(shown.getByText('This condition is no longer observed')).toBeVisible();
  await shown.getByRole('button', { name: 'More actions' }).click();
  await press('Occurring again');
  await press('Done');
  await expect(shown.locator('#conditionSeverityButton')).toHaveText(/Medium/);
  // Occurring again adds a second record and leaves the ended one as it was. The order is the old
  // one first and then the new one.
  expect((await find('Acute bronchitis')).map(({ isActive }) => isActive)).toEqual([false, true]);

  await shown.getByRole('button', { name: 'More actions' }).click();
  await press(/^Delete$/);
  await press(/^OK$/);
  // The deletion concerns the active record. One row of that name remains, which is the past
  // occurrence.
  await expect(list.getByText('Acute bronchitis', { exact: true })).toHaveCount(1);
  // Polls, because the row may be gone from the page before the service has carried out the
  // deletion.
  await expect.poll(async () => (await find('Acute bronchitis')).map(({ isActive }) => isActive)).toEqual([false]);
});

test('a symptom is noted, renamed, ended, back again and deleted', async ({ page, control, openHome }) => {
  const symptoms = async () => {
    const conditions = (await control.records('condition')) as unknown as Condition[];
    // Skips the two symptoms that the condition has from the start, and leaves those that this
    // test has added.
    return conditions.find(({ name }) => name === 'Condition 1')!.symptoms.slice(2);
  };
  const press = (name: string | RegExp) => page.getByRole('button', { name }).click();
  await openHome(page, { hash: '#tabstrip-condition' });
  const shown = page.locator('#tabstrip-condition-view');
  await press('Add a symptom');
  await page.getByLabel('Search for a symptom...').fill('rash');
  await press(/^Add just/);
  await page.locator('#create-symptom-details').getByRole('button', { name: 'Done' }).click();
  await press('rash Medium');
  const own = page.locator('#tabstrip-condition-symptom');
  await own.getByRole('button', { name: 'More actions' }).click();
  await press(/^Change$/);
  // Only the first letter changes. A comparison that ignores case would take the two names for the
  // same and lose the change.
  await page.getByLabel('Search for a symptom...').fill('Rash');
  await press(/^Change to just/);
  // Exact names respect case, so the old "rash" wouldn't pass here.
  await expect(own.getByRole('heading', { name: 'Rash', exact: true }).first()).toBeVisible();
  await own.getByText('Back', { exact: true }).click();

  // The other symptoms have such a button too. The name before the colon picks the right one.
  await press('Rash: No longer observed');
  await press('Done');
  await press('Rash: Occurring again');
  await press('Done');
  await press('Rash Medium');
  await expect(own.getByText('Past occurrence')).toBeVisible();
  // Compares the number of entries as well: the ended occurrence with its date, and the new one
  // without being ended.
  expect(await symptoms()).toMatchObject([
    { name: 'Rash', isActive: false, dateCompleted: expect.any(String) },
    { name: 'Rash', isActive: true },
  ]);
  await own.getByRole('button', { name: 'More actions' }).click();
  await press(/^Delete$/);
  await press(/^OK$/);
  // Deleting the current occurrence brings the past one back into view, shown as completed.
  await expect(shown.getByRole('button', { name: 'Rash Completed' })).toBeVisible();
  await expect.poll(async () => (await symptoms()).map(({ isActive }) => isActive)).toEqual([false]);
});

test('the browser’s "Back" leads from a condition to the list and from the list to a condition, also after a reload', async ({
  page,
  openHome,
}) => {
  const shown = page.locator('#tabstrip-condition-view');
  const list = page.locator('#tabstrip-condition');
  const expectCondition = (name: string) => expect(shown.getByRole('heading', { name }).first()).toBeVisible();
  const openTab = (name: string) => page.locator(`#sectionTabStrip [data-section=${name}]`).click();
  // Starts on the profile, so that the last step of the test has a known place to arrive at.
  await openHome(page, { hash: '#tabstrip-profile' });
  await openTab('condition');
  await expectCondition('Condition 1');
  await openTab('messages');
  await expect(page.locator('#tabstrip-messages')).toBeVisible();
  // The reload lies between two steps of the history. Going back afterwards must still find the
  // condition that was shown before it.
  await page.reload();
  await expect(page.locator('#tabstrip-messages')).toBeVisible();
  await page.goBack();
  await expectCondition('Condition 1');

  await shown.getByRole('button', { name: 'Conditions' }).click();
  await expect(list).toBeVisible();
  // First direction: the list was opened from the condition, so "Back" returns to the condition.
  await page.goBack();
  await expectCondition('Condition 1');
  await shown.getByRole('button', { name: 'Conditions' }).click();
  await list.getByText('Condition 2').click();
  await expectCondition('Condition 2');
  // Second direction: the condition was opened from the list, so "Back" returns to the list.
  await page.goBack();
  await expect(list).toBeVisible();

  await list.getByText('Condition 2').click();
  await shown.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: /^Delete$/ }).click();
  await page.getByRole('button', { name: /^OK$/ }).click();
  await expect(list.getByText('Condition 2')).toHaveCount(0);
  // The deleted condition must not be a step of the way back. One step from the list leads to the
  // profile, where the visit began.
  await page.goBack();
  await expect(page.locator('#tabstrip-profile')).toBeVisible();
});

test('past conditions that can’t be read say why, and are asked for again when the list opens anew', async ({
  page,
  openHome,
}) => {
  let isRefused = true;
  // Matches requests for conditions that aren't active; `%22` is the encoded quotation mark. The
  // variable is read at each request, so changing it later is enough to let them through.
  // `fallback` hands them on to other handlers.
  await page.route(/condition.*isActive%22:false/, (route) =>
    isRefused ? route.fulfill({ status: 500 }) : route.fallback(),
  );
  await openHome(page, { hash: '#tabstrip-condition' });
  const shown = page.locator('#tabstrip-condition-view');
  const openList = () => shown.getByRole('button', { name: 'Conditions' }).click();
  await openList();
  const list = page.locator('#tabstrip-condition');
  await expect(list.getByRole('alert')).toContainText('Server error occurred.');
  await list.getByRole('button', { name: 'Retry' }).click();
  // The service still refuses, so the message must stand again after the retry.
  await expect(list.getByRole('alert')).toBeVisible();
  isRefused = false;
  // Leaves the list while its error is shown. Opening it once more has to repeat the request
  // without a press on "Retry".
  await list.getByText('Condition 1').click();
  await openList();
  await list.getByRole('button', { name: /Show/ }).click();
  await expect(list.getByText('Past condition 1', { exact: true })).toBeVisible();
});

test('whoever goes back is no longer asked when a symptom disappeared', async ({ page, openHome }) => {
  // Begins in the search, so that going back from the condition has somewhere to lead.
  await openHome(page, { hash: '#tabstrip-search' });
  await page.locator('#sectionTabStrip [data-section=condition]').click();
  await page
    .getByRole('button', { name: /No longer observed/ })
    .first()
    .click();
  const question = page.getByRole('dialog', { name: 'When did this symptom disappear?' });
  await expect(question).toBeVisible();
  await page.goBack();
  await expect(page.locator('#tabstrip-search')).toBeVisible();
  // The question lies above the views. It has to close with the condition it asks about, or it
  // would stay over the search.
  await expect(question).toBeHidden();
});

test('a refused change is taken back although another condition is open by then', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-condition' });
  const shown = page.locator('#tabstrip-condition-view');
  const severity = shown.locator('#conditionSeverityButton');
  await expect(severity).toHaveText(/Medium/);
  // The refusal comes after a second and a half, which leaves time to open the other condition
  // before it arrives.
  await control.disturb('condition/', { status: 500, delay: 1500 });
  await severity.click();
  await page.getByRole('button', { name: 'Very High' }).click();
  // The new value is shown before the service has answered, so there is something to take back
  // later.
  await expect(severity).toHaveText(/Very High/);
  await shown.getByRole('button', { name: 'Conditions' }).click();
  await page.locator('#activeConditionsList').getByText('Condition 2', { exact: true }).click();
  await expect(severity).toHaveText(/Medium/);
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  // The refusal arrives while Condition 2 is open. Its own value must be untouched by the
  // correction of the other one.
  await expect(severity).toHaveText(/Medium/);
  await shown.getByRole('button', { name: 'Conditions' }).click();
  await page.locator('#activeConditionsList').getByText('Condition 1', { exact: true }).click();
  // Condition 1 has its old value again, although it wasn't on the screen when the change was
  // taken back.
  await expect(severity).toHaveText(/Medium/);
});

test('past conditions come by pages, and a search looks through all of them', async ({ page, openHome }) => {
  await openHome(page, { hash: '#tabstrip-condition' });
  await page.locator('#tabstrip-condition-view').getByRole('button', { name: 'Conditions' }).click();
  await page.getByRole('button', { name: 'Show: Past' }).click();
  const past = page.locator('#oldConditionsList .list-row');
  // The list shows five at first and five more with a press, while the service holds forty.
  await expect(past).toHaveCount(5);
  await page.getByRole('button', { name: 'Press to load more' }).click();
  await expect(past).toHaveCount(10);
  const search = page.getByLabel('Search past conditions');
  // The first text is in lower case while the names begin with a capital, so case must not matter.
  // The second is a bracket, which is special in a regular expression. It must be taken as plain
  // text that matches nothing.
  for (const [text, count] of [
    ['past condition 39', 1],
    ['(', 0],
  ] as const) {
    await search.fill(text);
    await search.press('Enter');
    await expect(past).toHaveCount(count);
  }
  await expect(page.getByText('There are no matching conditions')).toBeVisible();
  await search.fill('');
  await search.press('Enter');
  // An empty search brings back the ten rows that were loaded before it.
  await expect(past).toHaveCount(10);
});

test('what is refused after somebody else was chosen appears with nobody', async ({ page, control, openHome }) => {
  await openHome(page, { hash: '#tabstrip-condition' });
  const shown = page.locator('#tabstrip-condition-view');
  const home = page.locator('#tabstrip-profile');
  const severity = shown.locator('#conditionSeverityButton');
  await expect(severity).toHaveText(/Medium/);
  const goTo = (section: string) => page.locator(`#sectionTabStrip [data-section=${section}]`).click();
  const choose = (name: string) => home.getByRole('list', { name: 'Family' }).getByRole('button', { name }).click();
  await goTo('profile');
  // Waits for the family before the change is made, so that loading it takes no time from the
  // delay below.
  await expect(home.getByRole('button', { name: 'Sofie' })).toBeVisible();
  await goTo('condition');
  // Three seconds are meant to cover the way to the profile, the choice of Sofie and the return,
  // so that the refusal finds another person chosen.
  await control.disturb('condition/', { status: 500, delay: 3000 });
  await severity.click();
  await page.getByRole('button', { name: 'Very High' }).click();
  await goTo('profile');
  await choose('Sofie');
  await goTo('condition');
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  // The view in front is one of the conditions. The refusal must not have led the patient
  // elsewhere.
  await expect(page.locator('.view:not(.is-left)')).toHaveAttribute('id', /tabstrip-condition/);
  // Taking the change back must not bring the first person's condition into Sofie's view.
  await expect(page.getByText('Condition 1')).toHaveCount(0);
  const person = page.locator('.view:not(.is-left) .profile-indicator');
  await expect(person).toContainText('Sofie');
  await goTo('profile');
  await choose('You');
  await goTo('condition');
  await expect(shown.getByRole('heading', { name: 'Condition 1' }).first()).toBeVisible();
  // Back with the first person, the condition has its old severity: the change was taken back for
  // the one it belonged to.
  await expect(severity).toHaveText(/Medium/);
  await expect(person).toContainText('You');
});

test('what others have written about an illness runs nothing and leads out of the application', async ({
  page,
  openHome,
  context,
}) => {
  // Each piece that could run a script has its own number, so a dialog would tell which one got
  // through. The last link is harmless and has to keep working.
  const markup = `<p onclick="alert(1)">Airways <b>swell</b>.</p><script>alert(2)</script><img src="x" onerror="alert(3)">
    <iframe src="https://evil.example/"></iframe><form action="https://evil.example/"><input name="key"></form>
    <a href="javascript:alert(4)">a trap</a> <a href="https://health.example/asthma" target="_self">more</a>`;
  const entry = { title: { _value: 'Bronchitis <img src=x onerror=alert(5)>' }, summary: { _value: markup } };
  // The answer of the search for information is replaced by this entry, so the test decides what
  // the foreign text contains.
  await page.route(/mainSearchCriteria/, (route) => route.fulfill({ json: { feed: { entry } } }));
  // Set on the context and not on the page, because the link opens a page of its own, which the
  // page's routes don't cover.
  await context.route('https://health.example/**', (route) => route.fulfill({ body: 'About asthma' }));
  // Each of the scripts would call `alert`, so a dialog of any kind makes the test fail.
  page.on('dialog', () => {
    throw new Error('a foreign script has run');
  });
  await openHome(page, { hash: '#tabstrip-condition' });
  const shown = page.locator('#tabstrip-condition-view');
  await shown.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Change', exact: true }).click();
  await page.getByLabel('Search for condition...').fill('Acute bronchitis');
  await page.getByText(/^Change to just/).click();
  await shown.locator('#conditionInfoButton').click();
  const about = page.locator('#show-condition-info');
  await expect(about.getByRole('heading', { name: 'Bronchitis <img src=x onerror=alert(5)>' })).toBeVisible();
  await expect(about.getByText('Airways swell.')).toBeVisible();
  // A press on the paragraph would set off its `onclick`, and the next one the `javascript:` link,
  // if either had been kept.
  await about.getByText('Airways swell.').click();
  await about.getByText('a trap').click();
  // Looks for the elements and attributes themselves, since one that stays without effect here
  // would still be foreign code in the page.
  expect(
    await about.locator('article :is(script, img, iframe, form, input, [onclick], [href^=javascript])').count(),
  ).toBe(0);
  // Waits from before the press. The link asks for the same window with `_self`, but it must open
  // another page.
  const opened = context.waitForEvent('page');
  await about.getByText('more', { exact: true }).click();
  const other = await opened;
  await expect(other.getByText('About asthma')).toBeVisible();
  // The foreign page gets no reference to the application, through which it could otherwise send
  // it to another address.
  expect(await other.evaluate('opener')).toBeNull();
});

test('a note about a condition that another device has deleted can be copied, and then the patient is led out', async ({
  page,
  control,
  openHome,
}) => {
  const shown = page.locator('#tabstrip-condition-view');
  const gone = page.getByText('This was ended or deleted on another device.');
  await openHome(page, { hash: '#tabstrip-condition' });
  await shown.locator('ion-segment-button', { hasText: 'Notes' }).click();
  await page.getByRole('button', { name: 'Add a note' }).click();
  const note = page.getByLabel('Type your note...');
  await note.fill('Worse at night');
  const conditions = (await control.records('condition')) as unknown as Condition[];
  // Removes the record in the service only, as another device would. The page still shows the
  // condition with the open note.
  await control.removeRecord('condition', conditions.find(({ name }) => name === 'Condition 1')!._id);
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(gone).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  // The note can't be stored any more, but its text stays in the field so that it can be copied.
  await expect(note).toHaveValue('Worse at night');
  // Now the patient leaves the note. After the text is discarded the message comes once more, and
  // confirming it leads to the list.
  await page.goBack();
  await page.getByRole('button', { name: 'Discard' }).click();
  await expect(gone).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  const rows = page.locator('#activeConditionsList').getByRole('listitem');
  // An array compares the number of rows too, so the deleted condition must be gone from the list.
  await expect(rows).toHaveText([/Condition 2/]);
});

test('on Android a long press on a condition, a symptom or a note offers to edit and to delete it', async ({
  page,
  openHome,
}) => {
  const sheet = page.getByRole('dialog');
  // Holds the pointer down for 800 milliseconds and expects the sheet with exactly these buttons
  // in this order.
  const hold = async (row: Locator) => {
    await row.click({ delay: 800 });
    await expect(sheet.getByRole('button')).toHaveText(['Edit', 'Delete', 'Cancel']);
  };
  const choose = (name: string) => sheet.getByRole('button', { name }).click();
  await openHome(page, { hash: '#tabstrip-condition' });
  const symptoms = page.locator('#symptomsHolder').getByRole('listitem');
  await expect(symptoms).toHaveCount(2);
  await hold(symptoms.first());
  await choose('Delete');
  // The symptom is gone right after the choice. The test answers no further question.
  await expect(symptoms).toHaveCount(1);

  await page.locator('#tabstrip-condition-view ion-segment-button', { hasText: 'Notes' }).click();
  await page.getByRole('button', { name: 'Add a note' }).click();
  const text = page.getByLabel('Type your note...');
  await text.fill('Worse at night');
  await page.getByRole('button', { name: 'Save' }).click();
  const note = page.locator('#notesHolder').getByRole('listitem');
  await hold(note);
  await choose('Edit');
  // "Edit" opens the stored text, not an empty field. Going back then leaves the note as it was.
  await expect(text).toHaveValue('Worse at night');
  await page.goBack();
  await hold(note);
  await choose('Delete');
  await expect(page.locator('#noNoteHolder')).toBeVisible();

  await page.locator('#tabstrip-condition-view').getByRole('button', { name: 'Conditions' }).click();
  const second = page.locator('#activeConditionsList').getByText('Condition 2');
  await hold(second);
  await choose('Cancel');
  // After "Cancel" the condition must still be there, and the same row must answer to a second
  // long press.
  await expect(second).toBeVisible();
  await hold(second);
  await choose('Edit');
  // For a condition "Edit" opens its view, unlike a note, which opens its text field.
  await expect(
    page.locator('#tabstrip-condition-view').getByRole('heading', { name: 'Condition 2' }).first(),
  ).toBeVisible();
});

test('by keyboard a deletion is said, and who presses again does nothing', async ({ page, openHome }) => {
  await openHome(page, { hash: '#tabstrip-condition' });
  const rows = page.locator('#symptomsHolder').getByRole('listitem');
  await expect(rows).toHaveCount(2);
  // Puts the focus on the first row, because the keys pressed in the loop go to whatever has it.
  await rows.first().locator('.open').focus();
  // Two symptoms make two rounds. After the first deletion `rows` stands for the one row that is
  // left, which takes the focus. After the second the notice of an empty list takes it.
  for (const next of [rows, page.locator('#noSymptomHolder')]) {
    await page.keyboard.press('Delete');
    // Confirms the question that the Delete key has opened.
    await page.keyboard.press('Enter');
    await expect(next).toBeFocused();
    await expect(page.getByRole('status').getByText('Deleted')).toBeAttached();
    // Somebody who presses Enter once too often must not open or delete anything. The focus
    // staying in place shows that.
    await page.keyboard.press('Enter');
    await expect(next).toBeFocused();
  }
});

test('on the first visit no symptom moves under the finger, and the question names it', async ({
  page,
  control,
  openHome,
}) => {
  // Delays the person's data, so that the view is drawn first without the name in it.
  await control.disturb('profile/all', { delay: 1500 });
  await openHome(page, { hash: '#tabstrip-condition' });
  const shown = page.locator('#tabstrip-condition-view');
  const [first, second] = [0, 1].map((index) => shown.getByRole('button', { name: /no longer observed$/i }).nth(index));
  // Measured before the name arrives, for comparison with the place afterwards.
  const place = await second!.boundingBox();
  const person = shown.locator('.active-profile-name');
  await expect(person).toBeHidden();
  // Waits for the name. Only then can the comparison below show whether its arrival has moved the
  // symptom.
  await expect(person).toHaveText('You');
  expect(await second!.boundingBox()).toEqual(place);
  // Takes the part before the colon: "Rash: No longer observed" would give "Rash".
  const name = (await first!.getAttribute('aria-label'))!.split(':')[0]!;
  await first!.click();
  await expect(page.getByRole('dialog', { name: 'When did this symptom disappear?' })).toContainText(name);
});
