import { texts } from '../../localization';
import { conflictError, RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import type { PatientProfile } from '../model/patient-profile';
import type { ProfileService } from '../profile-service';

/** Another device may have taken the member who is shown out of the family: then the account holder is shown again. */
export class MemberRemoval {
  #removed?: { id: string; parent: PatientProfile };

  constructor(
    private readonly services: Pick<Services, 'activeProfileService' | 'user' | 'viewService'>,
    private readonly profiles: Pick<ProfileService, 'readParentProfile' | 'trigger' | 'updateProfileObject'>,
  ) {}

  /** Somebody has left the family, and is still shown for the sake of what was typed about them. */
  isOf(id: string): boolean {
    return this.#removed?.id === id;
  }

  /** What was typed about them stays where it can be copied, until the user leaves it. */
  leave(): void {
    const { activeProfileService, user, viewService } = this.services;
    if (!this.#removed || this.#removed.id !== activeProfileService.getId() || viewService.holdsEntries()) return;
    activeProfileService.setId(String(user.id));
    this.profiles.updateProfileObject(this.#removed.parent);
    this.profiles.trigger('activeMemberRemoved', {});
  }

  /** Whether it is why something about the person shown has failed. */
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

  /** What the user may read of it. `isShown`: whether the person still is */
  async reasonOf(error: unknown, isShown: () => boolean): Promise<unknown> {
    if (!isShown() || !(await this.explains(error))) return error;
    return conflictError(isShown() ? texts.memberGone : texts.memberRemoved);
  }
}
