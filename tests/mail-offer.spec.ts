/*
 * Checks that a patient can turn on mails from within a conversation, even when saving fails once.
 */
import { expect, test } from './support/fixtures';

test('a patient without mails for unread messages can turn them on in a conversation', async ({
  page,
  control,
  openHome,
}) => {
  const [profile] = await control.records('profile');
  // Must come before the page opens, so that it starts with mails off and no stored address to
  // show.
  await control.changeRecord('profile', String(profile!._id), { notifyByEmail: false, notificationEmail: '' });
  await openHome(page, { hash: '#tabstrip-messages' });
  await page.locator('#tabstrip-messages .thread-row').first().click();
  const offer = page.getByRole('region', { name: 'Email notifications' });
  await expect(offer).toBeInViewport();
  await expect(offer.getByLabel('Email')).toHaveValue(control.patient.email);
  // The first press loses its request and brings up a message. The second press goes through.
  await control.disturb('updateParentProfile', { drop: true });
  await offer.getByRole('button', { name: 'Turn on' }).click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await offer.getByRole('button', { name: 'Turn on' }).click();
  await expect(offer).toBeHidden();
  expect((await control.records('profile'))[0]).toMatchObject({
    notifyByEmail: true,
    notificationEmail: control.patient.email,
  });
});
