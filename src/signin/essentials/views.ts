import { defineView } from '../views/define-view';
import { LoginViews } from '../views/login-views';
import type { EssentialsViewModel } from './essentials-view-model';

export const essentialsView = defineView<EssentialsViewModel>({
  id: LoginViews.essentials,
  screen: () => import('./EssentialsScreen.vue'),
});
