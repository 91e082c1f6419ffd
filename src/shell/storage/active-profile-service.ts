import { RawService } from '../../toolkit';
import type { ShellServices } from '../services';
import { localItems, sessionItems } from './device-storage';

const ACTIVE_PROFILE = 'activeProfileId';
const FAMILY = 'hasFamilyMembers';

/** Holds the id of the family member whose records the application shows. */
export class ActiveProfileService extends RawService<{
  /** raised whenever another family member is shown, even by going back to a view about that member */
  activeProfileChanged: { id: string };
  /** Raised when `setId` has shown another family member, for example because the patient has chosen one. Not raised by
   *  going back to a view about another member. */
  personChosen: { id: string };
  /** raised when the first family member was added, or the last one was removed */
  familyChanged: object;
}> {
  /** Id of the member shown in this window. Other windows may show other members. Empty if none was chosen. */
  #id?: string;
  /** for each open view, the id of the member whom it is about */
  readonly #people = new Map<object, string>();
  /** Resolves with whether the member shown is still in the family. The code for the user's profile replaces this
   *  function. */
  isInFamily = async (): Promise<boolean> => true;

  constructor(private readonly services: Pick<ShellServices, 'user'>) {
    super();
  }

  /** Returns the id of the member shown, or null if none was ever chosen. */
  getId(): string | null {
    const { id } = this.services.user;
    if (!id) return null;
    this.#id ??= this.#read(id + ACTIVE_PROFILE);
    return this.#id || null;
  }

  /** Shows another member, for example because the patient has chosen one. From now on, all open views are about that
   *  member. */
  setId(profileId: string): void {
    if (!this.show(profileId)) return;
    for (const view of this.#people.keys()) this.#people.set(view, profileId);
    this.trigger('personChosen', { id: profileId });
  }

  /** Shows another family member in the views that open next. Returns false if that member is shown already. */
  show(profileId: string): boolean {
    if (String(profileId) === (this.getId() ?? String(this.services.user.id))) return false;
    this.#id = profileId;
    for (const items of [sessionItems, localItems]) items.setItem(this.services.user.id + ACTIVE_PROFILE, profileId);
    this.trigger('activeProfileChanged', { id: profileId });
    return true;
  }

  /** Ties a view to the family member `profileId`, by default the member shown, and shows that member. */
  keepFor(view: object, profileId = String(this.getId() ?? this.services.user.id)): void {
    this.#people.set(view, profileId);
    this.show(profileId);
  }

  /** Shows the family member whom a view is about. Called when the view is seen again, because another member may have
   *  been shown in between. */
  showFor(view: object, profileId = this.#people.get(view)): void {
    if (profileId) this.show(profileId);
  }

  isMainProfileActive(): boolean {
    const id = this.getId();
    return !id || String(id) === String(this.services.user.id);
  }

  hasFamilyMembers(): boolean {
    return localItems.getItem(this.services.user.id + FAMILY) === 'true';
  }

  /** Returns whether this device already knows if the user has family members. */
  isFamilyKnown(): boolean {
    return localItems.getItem(this.services.user.id + FAMILY) !== null;
  }

  setHasFamilyMembers(flag: boolean): void {
    const hadMembers = this.hasFamilyMembers();
    localItems.setItem(this.services.user.id + FAMILY, String(flag));
    if (flag !== hadMembers) this.trigger('familyChanged', {});
  }

  /** Returns the family member that was chosen in this window. The choice outlasts a reload. A new window begins with
   *  the member that was chosen last in any window. */
  #read(key: string): string {
    const ofWindow = sessionItems.getItem(key);
    if (ofWindow !== null) return ofWindow;
    const latest = localItems.getItem(key) ?? '';
    sessionItems.setItem(key, latest);
    return latest;
  }
}
