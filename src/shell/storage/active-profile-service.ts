import { RawService } from '../../toolkit';
import type { ShellServices } from '../services';
import { localItems, sessionItems } from './device-storage';

const ACTIVE_PROFILE = 'activeProfileId';
const FAMILY = 'hasFamilyMembers';

/** Remembers which member of the family the application shows. */
export class ActiveProfileService extends RawService<{
  activeProfileChanged: { id: string };
  /** Nothing that is open stays about the person before. */
  personChosen: { id: string };
  /** The first member has come into the family, or the last one has gone. */
  familyChanged: object;
}> {
  /** Another window may switch to another member, and this one still shows and changes its own. Empty: none was chosen. */
  #id?: string;
  /** Whom each open view is about. */
  readonly #people = new Map<object, string>();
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

  /** A choice, of the patient or of a script: all that is open is about them from now on. */
  setId(profileId: string): void {
    if (!this.show(profileId)) return;
    for (const view of this.#people.keys()) this.#people.set(view, profileId);
    this.trigger('personChosen', { id: profileId });
  }

  /** What opens next is about them. Answers false for who is shown already: only a change counts for the next window. */
  show(profileId: string): boolean {
    if (String(profileId) === (this.getId() ?? String(this.services.user.id))) return false;
    this.#id = profileId;
    for (const items of [sessionItems, localItems]) items.setItem(this.services.user.id + ACTIVE_PROFILE, profileId);
    this.trigger('activeProfileChanged', { id: profileId });
    return true;
  }

  /** The view is about `profileId`, or about whoever is shown when it opens. */
  keepFor(view: object, profileId = String(this.getId() ?? this.services.user.id)): void {
    this.#people.set(view, profileId);
    this.show(profileId);
  }

  /** The view is seen again, and somebody else may be shown by now. */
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
