/*
 * Ties each id of a welcome-back view to its screen. The imports are wrapped in functions because
 * a dynamic import starts only when its function is called, so a component can wait until its
 * screen is needed.
 */
import { defineView } from '../views/define-view';
import { LoginViews } from '../views/login-views';

export const googleView = defineView({ id: LoginViews.google, screen: () => import('./GoogleScreen.vue') });
export const facebookView = defineView({ id: LoginViews.facebook, screen: () => import('./FacebookScreen.vue') });
export const appleView = defineView({ id: LoginViews.apple, screen: () => import('./AppleScreen.vue') });
export const amazonView = defineView({ id: LoginViews.amazon, screen: () => import('./AmazonScreen.vue') });
export const nobrixView = defineView({ id: LoginViews.nobrix, screen: () => import('./NobrixScreen.vue') });
