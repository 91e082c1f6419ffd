/*
 * Defines the language view with a lazily imported screen; `openLanguages` supplies its model.
 */
import { defineView } from '../views/define-view';
import { LoginViews } from '../views/login-views';

export const languageView = defineView({
  id: LoginViews.language,
  screen: () => import('./LanguageScreen.vue'),
});
