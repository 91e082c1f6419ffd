import { config } from '../../config';
import { askScript } from '../../toolkit';

type SiteLink = 'ourDoctorsLink' | 'privacyPolicyLink' | 'termsLink' | 'voucherHelpLink';

/** The address of a page of the edition's own site, for a screen that shows whether there is one. */
export const siteLink = (name: SiteLink): string =>
  askScript(
    () => config.clientConfig[name](),
    () => '',
  );
