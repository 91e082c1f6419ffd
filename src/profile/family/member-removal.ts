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

  /** Returns whether this is the person who was removed from the family last. The application may still show this
   *  person, because it doesn't close a form that has unsaved entries. So a person who is shown may no longer belong to
   *  the family. */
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
    // `explains` finds out whether the person who is shown now was removed from the family, which would explain the
    // error. If the user has changed to another person since the request, the answer would be about the wrong person,
    // so `explains` isn't called then.
    if (!isShown() || !(await this.explains(error))) return error;
    // `explains` also switches to the account holder, unless a form has unsaved entries. So if the removed person is
    // still shown, there are such entries, and `memberGone` tells the user that they can still be copied.
    return conflictError(isShown() ? texts.memberGone : texts.memberRemoved);
  }
}
