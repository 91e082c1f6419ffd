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

/** Opens the screens of the profile, and updates them when the active person changes. */
export class ProfileBindingService {
  readonly homeViewModel: ProfileHomeViewModel;
  /** form that was opened last */
  editViewModel?: ProfileEditViewModel;

  constructor(private readonly services: Services) {
    this.homeViewModel = new ProfileHomeViewModel(services);
    this.#initializeHome();
    // Initialises the home screen again after the start, because a clinic's script may have replaced the health fields
    // in the meantime.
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

  /** `focusElementId`: id of the field that gets the focus, such as "profile-edit-height" */
  async onEditProfile({ focusElementId }: { focusElementId?: string } = {}): Promise<void> {
    const { dialogs, profileNames, profileService, viewService } = this.services;
    const profile = await profileService.profile();
    // The person's record could not be read, so the form isn't opened. An empty form would look as if the data were
    // lost.
    if (!profile?._id) return void dialogs.showMessage(unreadText(profileService.problem));
    const facts = [this.services, profile, focusElementId] as const;
    // Scripts of clinics may have replaced the class `editViewModel`.
    this.editViewModel = askScript(
      () => new profileNames.editViewModel(...facts),
      () => new ProfileEditViewModel(...facts),
    );
    viewService.navigateToView(profileEditView, this.editViewModel);
    await this.editViewModel.shared.load().catch((error) => dialogs.showMessage(error));
  }

  /** Saves the changed fields of a form. Scripts of clinics pass only the first argument. */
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

  /** Updates the account holder's name in the menu of the site's header. */
  _updateMenuName(update: Partial<PatientProfile>, profile: PatientProfile, isUndone = false): void {
    if (profile.parentId || (update.firstName === undefined && update.lastName === undefined)) return;
    const { firstName = '', lastName = '' } = isUndone ? profile : { ...profile, ...update };
    headerMenu()?.updateName(firstName, lastName);
  }

  /** Updates the names in the family's list. The service stores this list separately from the members' records. */
  async #syncFamilyMembers({ userId }: PatientProfile): Promise<void> {
    const { profileService, requests } = this.services;
    type Answer = { profile: { familyMembers: FamilyMember[] } };
    const person = String(userId);
    const { profile } = await requests.postJSON<Answer>('syncFamilyMembers', undefined, { person });
    const { current } = profileService;
    if (current) profileService.updateProfileObject({ ...current, familyMembers: profile.familyMembers });
  }
}
