import { texts } from '../../localization';
import { conflictError, RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import type { PatientProfile } from '../model/patient-profile';
import type { ProfileService } from '../profile-service';

/** Handles the case that another device has removed the family member who is shown here. Then the account holder is
 *  shown. */
export class MemberRemoval {
  #removed?: { id: string; parent: PatientProfile };

  constructor(
    private readonly services: Pick<Services, 'activeProfileService' | 'user' | 'viewService'>,
    private readonly profiles: Pick<ProfileService, 'readParentProfile' | 'trigger' | 'updateProfileObject'>,
  ) {}

  /** Returns whether this person was removed from the family. The application still shows a removed person while a form
   *  has unsaved entries. */
  isOf(id: string): boolean {
    return this.#removed?.id === id;
  }

  /** Shows the account holder in place of the removed person, unless a form has unsaved entries. */
  leave(): void {
    const { activeProfileService, user, viewService } = this.services;
    if (!this.#removed || this.#removed.id !== activeProfileService.getId() || viewService.holdsEntries()) return;
    activeProfileService.setId(String(user.id));
    this.profiles.updateProfileObject(this.#removed.parent);
    this.profiles.trigger('activeMemberRemoved', {});
  }

  /** Resolves with whether `error` occurred because the person shown was removed. If so, shows the account holder. */
  async explains(error: unknown): Promise<boolean> {
    const { activeProfileService } = this.services;
    const id = activeProfileService.getId();
    if (activeProfileService.isMainProfileActive() || !(error instanceof RequestError) || error.status === 0)
      return false;
    const parent = await this.profiles.readParentProfile().catch(() => null);
    if (!parent || parent.familyMembers?.some((member) => String(member._id) === id)) return false;
    this.#removed = { id: id!, parent };
    this.leave();
    return true;
  }

  /** Resolves with the error to show to the user after a request about a person has failed. Usually, this is `error`
   *  itself. But if the person is still shown, and was removed from the family on another device, it is an error that
   *  says so. `isShown` returns whether the person is still shown. */
  async reasonOf(error: unknown, isShown: () => boolean): Promise<unknown> {
    // `explains` checks the person who is shown now. So it is called only if that is still the person of the request.
    if (!isShown() || !(await this.explains(error))) return error;
    // Calls `isShown` again, because `explains` has shown the account holder instead of the removed person, unless a
    // form has unsaved entries.
    return conflictError(isShown() ? texts.memberGone : texts.memberRemoved);
  }
}
