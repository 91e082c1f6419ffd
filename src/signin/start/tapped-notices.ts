import { hearNotices } from '../../shell/notifications/channels/phone-push';
import { isTapped } from '../../shell/notifications/payloads';
import { localItems } from '../../shell/storage/device-storage';
import { ownedKeys, stored } from '../../shell/storage/keys';
import { OwnedItems } from '../../shell/storage/owned-items';
import { StoredValue } from '../../shell/storage/stored-value';
import type { SignInServices } from '../services';

/** Stores the notification that was tapped last while this page is open, such as an accepted call. It belongs to the
 *  phone's last user. The home page opens it after that user has signed in, and never for anybody else. */
export async function keepTappedNotices(services: Pick<SignInServices, 'nativeShell' | 'reports'>): Promise<void> {
  const owner = stored.vemo.read()?.id;
  // Without a device token, the phone isn't registered for notifications, so there is nothing to listen to. Listening
  // would make the phone ask for permission, which should happen only after a sign-in.
  if (!owner || !stored.deviceToken.read()) return;
  const { format, name } = ownedKeys.tappedNotification;
  const tapped = new StoredValue(new OwnedItems(localItems, () => String(owner)), name, format);
  await hearNotices(services, (payload) => {
    if (isTapped(payload)) tapped.write(payload);
  });
}
