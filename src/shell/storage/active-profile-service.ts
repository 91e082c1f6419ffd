import { RawService } from '../../toolkit';
import type { ShellServices } from '../services';
import { localItems, sessionItems } from './device-storage';

const ACTIVE_PROFILE = 'activeProfileId';
const FAMILY = 'hasFamilyMembers';

/** Remembers which member of the family the application shows. */
export class ActiveProfileService extends RawService<{
  activeProfileChanged: { id: string };
  /** The first member has come into the family, or the last one has gone. */
  familyChanged: object;
}> {
  /** Another window may switch to another member, and this one still shows and changes its own. Empty: none was chosen. */
  #id?: string;
  /** Asks the service about who is shown. The profile's feature knows how. */
  isInFamily = async (): Promise<boolean> => true;

  constructor(private readonly services: Pick<ShellServices, 'user'>) {
    super();
  }

  /** the profile shown, or null when none was ever chosen */
  getId(): string | null {
    const { id } = this.services.user;
    if (!id) return null;
    this.#id ??= this.#read(id + ACTIVE_PROFILE);
    return this.#id || null;
  }

  setId(profileId: string): void {
    // Each conversation that opens comes here. Only a change is a choice, with which the next window begins.
    if (String(profileId) === (this.getId() ?? String(this.services.user.id))) return;
    this.#id = profileId;
    for (const items of [sessionItems, localItems]) items.setItem(this.services.user.id + ACTIVE_PROFILE, profileId);
    this.trigger('activeProfileChanged', { id: profileId });
  }

  isMainProfileActive(): boolean {
    const id = this.getId();
    return !id || String(id) === String(this.services.user.id);
  }

  hasFamilyMembers(): boolean {
    return localItems.getItem(this.services.user.id + FAMILY) === 'true';
  }

  /** Not before the first visit on this device has read the profile. */
  isFamilyKnown(): boolean {
    return localItems.getItem(this.services.user.id + FAMILY) !== null;
  }

  setHasFamilyMembers(flag: boolean): void {
    const hadMembers = this.hasFamilyMembers();
    localItems.setItem(this.services.user.id + FAMILY, String(flag));
    if (flag !== hadMembers) this.trigger('familyChanged', {});
  }

  /** A new window begins with the latest choice of all, and keeps it when it starts anew. */
  #read(key: string): string {
    const ofWindow = sessionItems.getItem(key);
    if (ofWindow !== null) return ofWindow;
    const latest = localItems.getItem(key) ?? '';
    sessionItems.setItem(key, latest);
    return latest;
  }
}
