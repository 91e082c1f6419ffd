/*
 * Fills the gaps in the page's global values from the configuration and fixed defaults, so that
 * later code finds a value under each of these names.
 */
import { config } from '../../config';
import { pageValues, type SignInPageValues } from '../page-values';

/** Gives a default value to each global variable of the sign-in page that has no value yet. */
export function completePageValues(): void {
  const defaults: Partial<SignInPageValues> = {
    isOrdavioLogin: false,
    isDesktopApp: false,
    isVemoraApp: true,
    loginAppDomainUrl: config.vemoraDomainUrl,
    productName: config.clientConfig.productName,
    languages: config.supportedLanguages,
    googleConfig: { name: 'google', clientId: '' },
    appleConfig: {
      name: 'apple',
      token_validation: { client_id: '', redirect_uri: `${config.vemoraDomainUrl}/apple-code` },
    },
    fbNewConfig: { name: 'fbnew', appId: '' },
    nobrixURL: '',
    ipLookup: { url: '', apiKey: '' },
    userEmailCodeData: '',
    isLoggedUser: false,
    loggedUserId: '',
  };
  for (const [name, value] of Object.entries(defaults)) {
    const page = pageValues as unknown as Record<string, unknown>;
    // Replaces only undefined and null, so a false or an empty text set earlier stays. Objects
    // aren't merged: a `googleConfig` without `clientId` is kept as it is.
    page[name] ??= value;
  }
}
