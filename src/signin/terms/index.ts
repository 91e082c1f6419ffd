/*
 * Offers the views for terms as one feature, without `start`.
 */
import type { SignInFeature } from '../feature';
import { acceptTermsView, termsDocumentView, termsView } from './views';

export const terms: SignInFeature = {
  views: [termsView, acceptTermsView, termsDocumentView],
};
