import { config } from '../../config';
import { askScript } from '../../toolkit';

type SiteLink = 'ourDoctorsLink' | 'privacyPolicyLink' | 'termsLink' | 'voucherHelpLink';

/** Returns the address of a page on the site of the company that runs the service, or on the clinic's site if this is a
 *  clinic's edition. Returns an empty text if the site has no such page. */
export const siteLink = (name: SiteLink): string =>
  askScript(
    () => config.clientConfig[name](),
    () => '',
  );
