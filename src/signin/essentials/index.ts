import type { SignInFeature } from '../feature';
import type { SignInServices } from '../services';
import type { EssentialsViewModel } from './essentials-view-model';
import { essentialsView } from './views';

export const essentials: SignInFeature = {
  views: [essentialsView],
};

let ViewModel: typeof EssentialsViewModel | undefined;

/** Few people see the profile form, so it is loaded when it is needed. */
export async function loadEssentials(): Promise<void> {
  ViewModel = (await import('./essentials-view-model')).EssentialsViewModel;
}

/** The model of a new profile form, at once: scripts of editions don't wait for it. */
export function createEssentialsView(services: SignInServices): EssentialsViewModel {
  if (!ViewModel) throw new Error('The profile form is still on its way: loadEssentials() brings it');
  return new ViewModel(services);
}
