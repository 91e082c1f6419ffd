import type { SignInFeature } from '../feature';
import type { SignInServices } from '../services';
import type { ViewEntry } from '../views/define-view';
import type { EssentialsViewModel } from './essentials-view-model';
import { essentialsView } from './views';

export const essentials: SignInFeature = {
  views: [essentialsView],
};

/** A new profile form. Few people see it, so it is loaded when it is needed. */
export async function createEssentialsView(services: SignInServices): Promise<ViewEntry<EssentialsViewModel>> {
  const { EssentialsViewModel } = await import('./essentials-view-model');
  return { view: essentialsView, viewModel: new EssentialsViewModel(services) };
}
