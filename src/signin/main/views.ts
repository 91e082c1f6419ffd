/*
 * Ties three view ids to their screens; each screen is a dynamic import, which runs only when the
 * view's `screen` function is called.
 */
import { defineView } from '../views/define-view';
import { LoginViews } from '../views/login-views';

export const loginMainView = defineView({
  id: LoginViews.loginMain,
  screen: () => import('./LoginMainScreen.vue'),
});

export const emailFoundView = defineView({
  id: LoginViews.emailFound,
  screen: () => import('./EmailFoundScreen.vue'),
});

export const accountExistsView = defineView({
  id: LoginViews.accountExists,
  screen: () => import('./AccountExistsScreen.vue'),
});
