import { localItems, sessionItems } from './device-storage';
import { stored } from './keys';
import { OWNER } from './owned-items';

/** Of whoever signed in last. */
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

/** By these the device's user without an account is found again, and invited when they make one. */
const OF_ANONYMOUS = [
  stored.vemoCurrentUser,
  stored.anonymousIdentityId,
  stored.pendingAnonymousUpdate,
  stored.familyInvitationCode,
];

/** Removes all that the device keeps of whoever signed in last, and nothing of its other users. */
export async function forgetLastUser(id = stored.vemo.read()?.id): Promise<void> {
  if (!id) return;
  if (stored.vemoIsSocialUser.read() === false) for (const value of OF_ANONYMOUS) value.remove();
  // The identity service keeps by their address that this device is remembered.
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
