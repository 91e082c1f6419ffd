import { localItems, sessionItems } from './device-storage';
import { stored } from './keys';
import { OWNER } from './owned-items';

/** values of the user who has signed in last */
const OF_LAST = [
  stored.appInfo,
  stored.currentImageData,
  stored.deviceToken,
  stored.profileName,
  stored.provider,
  stored.registrationEmail,
  stored.samlVemoData,
  stored.sendNotifications,
  stored.sessionCookie,
  stored.vemo,
  stored.vemoIsSocialUser,
];

/** values of the device's anonymous user, who has no account */
const OF_ANONYMOUS = [
  stored.vemoCurrentUser,
  stored.anonymousIdentityId,
  stored.pendingAnonymousUpdate,
  stored.familyInvitationCode,
];

/** Removes everything that the device stores about the user who has signed in last. Other users' data stays. */
export async function forgetLastUser(id = stored.vemo.read()?.id): Promise<void> {
  if (!id) return;
  // The values in `OF_ANONYMOUS` belong to the anonymous user, so they are removed only if that user was the last one.
  // `vemoIsSocialUser` is false for the anonymous user, and true for every user with an account.
  if (stored.vemoIsSocialUser.read() === false) for (const value of OF_ANONYMOUS) value.remove();
  // To recognise this device, the identity service stores values under keys that contain the user's e-mail address.
  // These values are removed as well.
  const address = `.${stored.registrationEmail.read()?.toLowerCase()}.`;
  for (const items of [localItems, sessionItems])
    for (const key of items.keys()) {
      const isOwner = key.endsWith(OWNER) && items.getItem(key) === String(id);
      if (isOwner) items.removeItem(key.slice(0, -OWNER.length));
      if (isOwner || key.startsWith(String(id)) || key.includes(address)) items.removeItem(key);
    }
  for (const value of OF_LAST) value.remove();
  const { LargeItems } = await import('./large-items');
  await new LargeItems().removeAll(String(id));
}
