import type { Services } from '../shell/services';
import { ProfileHomeViewModel } from './home/profile-home-view-model';

declare module '../shell/services' {
  interface Services {
    profileBindingService: ProfileBindingService;
  }
}

/** Opens the screens of the profile itself and keeps them on the active person. */
export class ProfileBindingService {
  readonly homeViewModel: ProfileHomeViewModel;

  constructor(services: Services) {
    this.homeViewModel = new ProfileHomeViewModel(services);
  }

  async onEditProfile(_options?: { focusElementId?: string }): Promise<void> {}
}
