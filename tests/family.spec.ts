/*
 * Plays the life of a family through the browser: members are added, edited, invited and removed,
 * and the profile switches from one person to another. Each test opens the home page itself and
 * then acts in it, while `control` disturbs requests or reads the stored records. Several tests
 * remove a member with a request of their own, which the page doesn't know of, and check that it
 * falls back to the patient's own profile. Others delay or drop a request to see that the data of
 * two persons don't mix.
 */
import type { Page } from '@playwright/test';
import type { Services } from '../src/shell/services';
import { untilAtRest } from './support/at-rest';
import { expect, test } from './support/fixtures';

const home = (page: Page) => page.locator('#tabstrip-profile');
/**
 * The name is matched as a part of the button's name, without regard to case. The same list also
 * holds the buttons "Add" and "You", so this finds them as well.
 */
const person = (page: Page, name: string) =>
  home(page).getByRole('list', { name: 'Family' }).getByRole('button', { name });
const list = (page: Page) => page.locator('#tabstrip-profile-family');
const form = (page: Page) => page.locator('#profile-family-member');
const OFFLINE = 'You are currently offline.';

/**
 * Must be called while the profile is shown. It uses Sofie as the sign that the list has loaded,
 * so it fails in a test that has removed her before.
 */
async function openFamily(page: Page) {
  await home(page).getByRole('button', { name: 'Family', exact: true }).click();
  await expect(list(page).getByText('Sofie Jensen')).toBeVisible();
}

test('a member is added, edited and removed, also after saves that failed', async ({ page, control, openHome }) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  await person(page, 'Add').click();
  await form(page).getByLabel('First name').fill('Jonas');
  await form(page).getByLabel('Last name').fill('Jensen');
  // Only the year is chosen at first. A date without its day and month must be refused, not
  // completed or dropped.
  await form(page).getByLabel('Year').selectOption('2012');
  await form(page).getByRole('button', { name: 'Done' }).click();
  await expect(form(page).getByText('Enter a valid date of birth')).toBeVisible();
  // 2012 is a leap year, so 29 February is a valid date, and the last day that the month can have.
  await form(page).getByLabel('Day').selectOption('29');
  await form(page).getByLabel('Month').selectOption('2');
  // Nothing lifts this disturbance later, and yet the second "Done" must succeed: it hits one
  // request and is then used up.
  await control.disturb('addFamilyMember', { drop: true });
  await form(page).getByRole('button', { name: 'Done' }).click();
  await expect(page.getByText(OFFLINE)).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  // The form must survive the failed save with its entries, because the next "Done" sends them
  // without filling in anything again.
  await expect(form(page).getByLabel('First name')).toHaveValue('Jonas');
  await form(page).getByRole('button', { name: 'Done' }).click();
  await expect(person(page, 'Jonas')).toBeVisible();

  await openFamily(page);
  await list(page).getByText('Jonas Jensen').click();
  const details = page.locator('#profile-family-member-nested');
  // The age is left open as `\d+`, because it depends on the day on which the test runs. `\s` also
  // matches a no-break space between the parts.
  await expect(details.getByText(/^29\sFeb\s2012 \(\d+\syears\sold\)$/)).toBeVisible();
  await details.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Edit', exact: true }).click();
  await form(page).getByLabel('First name').fill('Jonathan');
  // Submits with the Enter key instead of the button, so that this way of saving is covered too.
  await form(page).getByLabel('First name').press('Enter');
  await expect(details.getByText('Jonathan Jensen')).toBeVisible();

  await details.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('Are you sure you want to delete Jonathan Jensen?')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(list(page).getByText('Sofie Jensen')).toBeVisible();
  await expect(list(page).getByText('Jonathan')).toHaveCount(0);
  // Asks for the stored record, because the page could hide a member whose removal was not saved.
  // One member was added and one removed, so the two from the beginning are left.
  const [profile] = await control.records('profile');
  expect(profile!.familyMembers).toHaveLength(2);
});

test('a relative is invited, reminded and taken out again', async ({ page, control, openHome, isMobile }) => {
  test.skip(isMobile, 'The size of the page makes no difference.');
  await openHome(page, { hash: '#tabstrip-profile' });
  await openFamily(page);
  await list(page).getByRole('button', { name: 'Add family member' }).click();
  await form(page).getByLabel('Invite member with individual account').check();
  // The button stays disabled until there is an address to which the invitation can go.
  await expect(form(page).getByRole('button', { name: 'Invite' })).toBeDisabled();
  await form(page).getByLabel('Email').fill('nina@example.com');
  await form(page).getByRole('button', { name: 'Invite' }).click();
  // A locator is evaluated anew at each use. The row can therefore be used again after the details
  // were open, and can be expected to be gone at the end.
  const row = list(page).getByRole('listitem').filter({ hasText: 'nina@example.com' });
  await expect(row).toContainText('Invitation sent');

  await row.getByText('nina@example.com').click();
  const details = page.locator('#profile-family-member-individual');
  // The first "Send again" meets the error and brings up a message, which "OK" closes. The second
  // one has to go through from the same view, without opening it again.
  await control.disturb('sendInvitationEmail', { status: 500 });
  await details.getByRole('button', { name: 'Send again' }).click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await details.getByRole('button', { name: 'Send again' }).click();
  await expect(details.getByText('Sent', { exact: true })).toBeVisible();
  await page.goBack();

  // With the keyboard, the Delete key moves the focus to the row's delete button.
  await row.getByRole('button').first().focus();
  await page.keyboard.press('Delete');
  // Enter presses whatever has the focus. This reaches the question about deleting only if the key
  // before has really moved the focus away from the row's first button.
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(row).toHaveCount(0);
});

test('while the next person’s record is on its way, nothing of the one before is shown', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  // The patient's own record must be on the page before the switch. Otherwise its absence further
  // down would prove nothing.
  await expect(home(page).getByText('Penicillin')).toBeVisible();
  // Holds the next record back for 1.5 seconds. In this time the page already knows who was chosen
  // but has no data of hers, which is when values of the person before could remain under the new
  // name.
  await control.disturb('profile/all', { delay: 1500 });
  await person(page, 'Ingrid').click();
  await expect(home(page).getByRole('heading', { name: 'Ingrid Jensen' }).first()).toBeVisible();
  await expect(home(page).getByText('Penicillin')).toHaveCount(0);
  await expect(home(page).getByText('128/81')).toHaveCount(0);
  // Aspirin comes from Ingrid's own record, so this also waits for the delayed answer to arrive.
  await expect(home(page).getByText('Aspirin')).toBeVisible();
  await expect(home(page).getByText('Edit')).toBeHidden();

  // Now the switch itself fails. The choice must return to Ingrid, whose record is still there, so
  // that the pressed button and the data shown belong to the same person.
  await control.disturb('profile/all', { drop: true });
  await person(page, 'Sofie').click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(person(page, 'Ingrid')).toHaveAttribute('aria-pressed', 'true');
  await expect(home(page).getByText('Aspirin')).toBeVisible();
});

// The history holds messages, conditions and profile, in this order. Choosing Sofie adds no step
// of its own: the first "Back" leaves the profile at once and shows the conditions, now hers, and
// the second one reaches the messages.
test('"Back" leads from the choice of a daughter to her conditions, and on from there', async ({ page, openHome }) => {
  const openTab = (name: string) => page.locator(`#sectionTabStrip [data-section=${name}]`).click();
  const condition = page.locator('#tabstrip-condition-view');
  await openHome(page, { hash: '#tabstrip-messages' });
  await openTab('condition');
  await expect(condition.getByRole('heading', { name: 'High blood pressure' }).first()).toBeVisible();
  await openTab('profile');
  await person(page, 'Sofie').click();
  // Waits for a value of Sofie's before going back, so that the switch is complete by then.
  await expect(home(page).getByText('112/70')).toBeVisible();
  await page.goBack();
  await expect(condition.getByRole('heading', { name: 'Allergic cold' }).first()).toBeVisible();
  // An absent dialog satisfies the next check at once. Without waiting for the page to come to
  // rest, a dialog that is still about to open would be missed.
  await untilAtRest(page);
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
  await page.goBack();
  await expect(page.locator('#tabstrip-messages')).toBeVisible();
});

test('a mother whose profile can’t be read learns why, and is asked for whom her question is once it is there', async ({
  page,
  openHome,
  isMobile,
}) => {
  test.skip(!isMobile, 'the same on every screen');
  // The route reads this variable at each request. Setting it to false later lets the requests
  // through without removing the route or reloading the page.
  let isRefused = true;
  await page.route('**/profile/all', (route) => (isRefused ? route.fulfill({ status: 500 }) : route.continue()));
  await openHome(page, { hash: '#tabstrip-profile' });
  await expect(home(page).getByRole('button', { name: 'Try again' })).toBeVisible();
  // Without a record there is no name for the heading, so the general title stands in its place.
  await expect(home(page).getByRole('heading', { name: 'Profile' })).toBeVisible();

  await page.getByRole('button', { name: 'Messages' }).click();
  await page.getByRole('button', { name: 'Send new case' }).click();
  const goOn = page.getByRole('button', { name: 'Continue' });
  await goOn.click();
  await expect(page.getByRole('alertdialog')).toContainText('Server error occurred');
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  isRefused = false;
  // The same button is pressed again in the same view. It must ask for the profile anew instead of
  // holding on to the failure, since the choice of the patient needs the family.
  await goOn.click();
  await expect(page.locator('#select-patient').getByRole('button', { name: /Sofie/ })).toBeVisible();
});

test('a member removed on another device leads back to the patient', async ({ page, control, openHome }) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  await person(page, 'Sofie').click();
  // Waits for a value from the member's own record, which isn't in the family list.
  await expect(home(page).getByText('112/70')).toBeVisible();
  const [profile] = await control.records('profile');
  // Takes the first member of the family, so the test relies on Sofie being stored first.
  const [{ _id }] = profile!.familyMembers as [{ _id: string }];
  // `page.request` shares the cookies of the page, so the request counts as the patient's own. The
  // application's code doesn't take part in it and can't update what it shows.
  await page.request.post('/api/v1/removeFamilyMember', { data: { _id } });
  // The choice of Sofie outlasts the reload, though she no longer exists. The page has to notice
  // this, say so and show the patient instead.
  await page.reload();
  await expect(page.getByText('You now see your own profile.')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(home(page).getByText('Penicillin')).toBeVisible();
  await expect(person(page, 'Sofie')).toHaveCount(0);
});

test('a conversation about somebody who has left the family doesn’t show their records', async ({
  page,
  control,
  openHome,
}) => {
  // Blocks the event stream: once it is open, the page would ask for the family by itself.
  await page.route('**/sse**', () => {});
  await openHome(page, { hash: '#tabstrip-messages' });
  const ofSofie = page.locator('#tabstrip-messages').getByRole('listitem').filter({ hasText: 'Sofia Rossi' }).first();
  // The doctor's name, Sofia, doesn't contain "Sofie", so this text can only come from the person
  // whom the conversation is about.
  await expect(ofSofie).toContainText('Sofie');
  const [profile] = await control.records('profile');
  const [{ _id }] = profile!.familyMembers as [{ _id: string }];
  // Stands for another device. This one learns of the change only with its next request.
  await page.request.post('/api/v1/removeFamilyMember', { data: { _id } });
  await ofSofie.getByRole('button').first().click();
  await expect(page.getByText('You now see your own profile.')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(ofSofie).toHaveCount(0);
  await page.getByRole('button', { name: 'Conditions' }).click();
  // This is a condition of the patient herself. It shows that the rest of the application has also
  // gone back to her, not only the list of conversations.
  await expect(page.getByText('High blood pressure').first()).toBeVisible();
  await expect(page.getByText(OFFLINE)).toHaveCount(0);
});

test('what was written about somebody whom another device removes stays until it is left', async ({
  page,
  control,
  openHome,
  isMobile,
}) => {
  test.skip(!isMobile, 'the same on every screen');
  await openHome(page, { hash: '#tabstrip-messages' });
  await page.locator('#tabstrip-messages .thread-row').filter({ hasText: 'Sofia Rossi' }).first().click();
  const text = page.getByPlaceholder('Type a message...');
  await text.fill('She has a rash since Tuesday');
  const [profile] = await control.records('profile');
  const [{ _id }] = profile!.familyMembers as [{ _id: string }];
  await page.request.post('/api/v1/removeFamilyMember', { data: { _id } });
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  // Closes the message that follows the attempt to send. The text must still be in its field
  // afterwards, because the patient may want to copy it.
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(text).toHaveValue('She has a rash since Tuesday');
  await page.goBack();
  // Leaving has to be confirmed because of the unsent text. The change to the patient's own
  // profile is announced only after that, so it doesn't take the text away.
  await page.getByRole('button', { name: 'Leave', exact: true }).click();
  await expect(page.getByText('You now see your own profile.')).toBeVisible();
});

test('a change that is still being saved when another person is shown stays with its own', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  const [before] = await control.records('profile');
  const [{ _id }] = before!.familyMembers as [{ _id: string }];
  await page.getByRole('button', { name: 'Edit', exact: true }).click();
  await page.getByLabel('First name').fill('Marta');
  // Delays the answer to the save, so that there is time to show another person before it is
  // complete.
  await control.disturb(`profile/${before!._id}`, { delay: 1500 });
  await page.getByRole('button', { name: 'Update' }).click();
  // Waits until the save has been received. If the person changed earlier, the request might not
  // yet be on its way, and the test would miss the overlap that it is about.
  await expect.poll(async () => (await control.received(`profile/${before!._id}`)).length).toBe(1);
  // Shows another person, as a conversation does that a notification opens.
  await page.evaluate((id) => {
    // This function runs in the page and can't see the variables of the test. It gets the id as an
    // argument and the services from the global `vemo`.
    const { vemo } = window as unknown as {
      vemo: { client: Pick<Services, 'activeProfileService' | 'profileService'> };
    };
    vemo.client.activeProfileService.setId(id);
    return vemo.client.profileService.refreshProfile();
  }, _id);
  await expect(home(page).getByRole('heading', { name: 'Sofie Jensen' }).first()).toBeVisible();
  const [after] = await control.records('profile');
  // The new first name must be in the patient's record and the family must be as before. If the
  // save had followed the person shown, Sofie would now be called Marta.
  expect([after!.firstName, after!.familyMembers]).toEqual(['Marta', before!.familyMembers]);
  await person(page, 'You').click();
  await expect(home(page).getByRole('heading', { name: 'Marta Jensen' }).first()).toBeVisible();
});
