import { headerMenu } from '../shell/header-menu';
import { unreadText } from '../shell/requests/request-error';
import type { Services } from '../shell/services';
import { askScript } from '../toolkit';
import { AddAllergyViewModel } from './edit/allergies/add-allergy-view-model';
import { ProfileEditViewModel } from './edit/profile-edit-view-model';
import { addAllergyView, profileEditView } from './edit/views';
import { ProfileHomeViewModel } from './home/profile-home-view-model';
import type { FamilyMember } from './model/family';
import type { PatientProfile } from './model/patient-profile';
import { askSpecific } from './specific/ask-specific';

declare module '../shell/services' {
  interface Services {
    profileBindingService: ProfileBindingService;
  }
}

/** Opens the screens of the profile itself and keeps them on the active person. */
export class ProfileBindingService {
  readonly homeViewModel: ProfileHomeViewModel;
  /** the latest edit */
  editViewModel?: ProfileEditViewModel;

  constructor(private readonly services: Services) {
    this.homeViewModel = new ProfileHomeViewModel(services);
    this.#initializeHome();
    // An edition has put its own fields in place by then.
    services.moduleService.bind('appStartedEvent', () => this.#initializeHome());
    services.profileService.bind('profilePropertyChanged', () =>
      this.editViewModel?.rebind(services.profileService.current),
    );
    services.profileService.bind('profileUpdated', ({ profile }) => {
      this.editViewModel?.rebind(profile);
      if (profile) askSpecific(services, 'rebind', this.homeViewModel, profile);
    });
  }

  #initializeHome(): void {
    const { services } = this;
    const { current } = services.profileService;
    askSpecific(services, 'initializeView', this.homeViewModel);
    if (current) askSpecific(services, 'rebind', this.homeViewModel, current);
  }

  /** `focusElementId` names the entry that the screen opens with, such as "profile-edit-height". Resolves when all lists
   *  are there. */
  async onEditProfile({ focusElementId }: { focusElementId?: string } = {}): Promise<void> {
    const { dialogs, profileNames, profileService, viewService } = this.services;
    const profile = await profileService.profile();
    // Nothing is known of the person yet: an empty form would look as if their data were gone.
    if (!profile?._id) return void dialogs.showMessage(unreadText(profileService.problem));
    const facts = [this.services, profile, focusElementId] as const;
    // Editions put a class of their own in its place.
    this.editViewModel = askScript(
      () => new profileNames.editViewModel(...facts),
      () => new ProfileEditViewModel(...facts),
    );
    viewService.navigateToView(profileEditView, this.editViewModel);
    await this.editViewModel.shared.load().catch((error) => dialogs.showMessage(error));
  }

  /** Saves what differs. Rejects with what the user may read. Scripts mean the form that was opened last. */
  async onEditProfileDone(
    { updatedProfile }: { updatedProfile: Partial<PatientProfile> | null },
    { profile } = this.editViewModel!,
  ): Promise<void> {
    if (!updatedProfile) return;
    const { loadingTool, profileService } = this.services;
    const save = async () => {
      await profileService.updateProfileEntity(updatedProfile, profile);
      if (profile.parentId) await this.#syncFamilyMembers(profile);
    };
    this._updateMenuName(updatedProfile, profile);
    try {
      await loadingTool.guardSlowSave(save());
    } catch (error) {
      this._updateMenuName(updatedProfile, profile, true);
      throw error;
    }
  }

  onAddAllergy(): void {
    const search = new AddAllergyViewModel(this.services, this.editViewModel!);
    this.services.viewService.navigateToView(addAllergyView, search);
  }

  /** The site's menu greets the account holder. */
  _updateMenuName(update: Partial<PatientProfile>, profile: PatientProfile, isUndone = false): void {
    if (profile.parentId || (update.firstName === undefined && update.lastName === undefined)) return;
    const { firstName = '', lastName = '' } = isUndone ? profile : { ...profile, ...update };
    headerMenu()?.updateName(firstName, lastName);
  }

  /** The family's list has names of its own. */
  async #syncFamilyMembers({ userId }: PatientProfile): Promise<void> {
    const { profileService, requests } = this.services;
    type Answer = { profile: { familyMembers: FamilyMember[] } };
    const person = String(userId);
    const { profile } = await requests.postJSON<Answer>('syncFamilyMembers', undefined, { person });
    const { current } = profileService;
    if (current) profileService.updateProfileObject({ ...current, familyMembers: profile.familyMembers });
  }
}
