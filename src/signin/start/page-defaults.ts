import { config } from '../../config';
import { pageValues, type SignInPageValues } from '../page-values';

/** Gives default values to all globals that neither the deployment nor the site has set. */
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
    page[name] ??= value;
  }
}
