import { hearNotices } from '../../shell/notifications/channels/phone-push';
import { isTapped } from '../../shell/notifications/payloads';
import { localItems } from '../../shell/storage/device-storage';
import { ownedKeys, stored } from '../../shell/storage/keys';
import { OwnedItems } from '../../shell/storage/owned-items';
import { StoredValue } from '../../shell/storage/stored-value';
import type { SignInServices } from '../services';

/** Stores the notification that was tapped last. Only the phone's last user can open it, after signing in. */
export async function keepTappedNotices(services: Pick<SignInServices, 'nativeShell' | 'reports'>): Promise<void> {
  const owner = stored.vemo.read()?.id;
  // Doesn't listen without a device token, because the phone would then interrupt the sign-in to ask for permission.
  if (!owner || !stored.deviceToken.read()) return;
  const { format, name } = ownedKeys.tappedNotification;
  const tapped = new StoredValue(new OwnedItems(localItems, () => String(owner)), name, format);
  await hearNotices(services, (payload) => {
    if (isTapped(payload)) tapped.write(payload);
  });
}
