import type { SignInFeature } from '../feature';
import type { SignInServices } from '../services';
import type { EssentialsViewModel } from './essentials-view-model';
import { essentialsView } from './views';

export const essentials: SignInFeature = {
  views: [essentialsView],
};

let ViewModel: typeof EssentialsViewModel | undefined;

/** Loads the view model of the profile form. It is separate, because few people see the form. */
export async function loadEssentials(): Promise<void> {
  ViewModel = (await import('./essentials-view-model')).EssentialsViewModel;
}

/** Creates the view model of a new profile form. Synchronous, because scripts of clinics don't wait for it. Throws if
 *  `loadEssentials` hasn't resolved yet. */
export function createEssentialsView(services: SignInServices): EssentialsViewModel {
  if (!ViewModel) throw new Error('The profile form is still on its way: loadEssentials() brings it');
  return new ViewModel(services);
}
