import type { SectionModule } from '../../shell/navigation/module-service';
import type { Services } from '../../shell/services';
import type { ItemsOptions } from '../edit/items/items-multiselect-view-model';
import { addAllergyView, itemsMultiselectView, profileEditView } from '../edit/views';
import { profileHomeView } from '../home/view';
import type { ProfileBindingService } from '../profile-binding-service';
import type { AccountSettingsService } from '../settings/account-settings-service';
import type { WeightHeightService } from '../weight-height/weight-height-service';

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    profile: ProfileModule;
  }
}

/** The section "profile". It is there from the start, so it only knows the ways to its screens. */
export class ProfileModule implements SectionModule {
  readonly features = ['profile'];

  constructor(
    private readonly services: Services,
    private readonly userSettings: AccountSettingsService,
  ) {
    services.viewService.registerViews([profileHomeView, profileEditView, addAllergyView, itemsMultiselectView]);
  }

  /** Other features reach these by the section. */
  get profileBindingService(): ProfileBindingService {
    return this.services.profileBindingService;
  }

  get weightHeightService(): WeightHeightService {
    return this.services.weightHeightService;
  }

  /** Nothing of ours asks for it: editions and care protocols let the user choose from a code list. */
  async editMultiselectItems(options: ItemsOptions): Promise<void> {
    const { ItemsMultiselectViewModel } = await import('../edit/items/items-multiselect-view-model');
    this.services.viewService.navigateToView(
      itemsMultiselectView,
      new ItemsMultiselectViewModel(this.services, options),
    );
  }

  prepareDefaultView(done: () => void): void {
    const { profileBindingService, viewService } = this.services;
    const { homeViewModel } = profileBindingService;
    viewService.navigateToView(profileHomeView, homeViewModel);
    done();
    void homeViewModel.load();
    this.userSettings.openMfaSettings();
  }

  refresh(): void {
    void this.services.profileBindingService.homeViewModel.refreshFamilyMembersIndication();
  }
}
