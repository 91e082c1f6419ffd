import { config } from '../../config';
import { askScript } from '../../toolkit';

type SiteLink = 'ourDoctorsLink' | 'privacyPolicyLink' | 'termsLink' | 'voucherHelpLink';

/** Returns the address of a page on the clinic's own site, or an empty text if there is none. Screens then hide the
 *  link. */
export const siteLink = (name: SiteLink): string =>
  askScript(
    () => config.clientConfig[name](),
    () => '',
  );
