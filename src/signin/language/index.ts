/*
 * Offers the language list to the page as a feature with one view.
 */
import type { SignInFeature } from '../feature';
import { languageView } from './views';

export const language: SignInFeature = {
  views: [languageView],
};
