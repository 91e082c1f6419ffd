import type { SignInPageValues } from '../../src/signin/page-values';

/** Settings that lead the sign-in page to the stand-ins for Google, Apple, Facebook and the partner Nobrix. */
export function providerSettings(
  address: string,
): Pick<SignInPageValues, 'googleConfig' | 'appleConfig' | 'fbNewConfig' | 'nobrixURL'> {
  const site = (provider: string) => `${address}/providers/${provider}`;
  return {
    googleConfig: { name: 'google', clientId: 'local', library: `${site('google')}/library.js` },
    appleConfig: {
      name: 'apple',
      token_validation: { client_id: 'local', redirect_uri: `${address}/apple-code` },
      library: `${site('apple')}/library.js`,
      site: site('apple'),
    },
    nobrixURL: site('nobrix'),
    fbNewConfig: { name: 'fbnew', appId: 'local', library: `${site('facebook')}/library.js` },
  };
}
