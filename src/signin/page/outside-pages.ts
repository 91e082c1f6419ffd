import { config } from '../../config';
import type { SignInServices } from '../services';

/** Opens pages of the company, and its application for doctors. */
export class OutsidePages {
  constructor(private readonly services: Pick<SignInServices, 'links' | 'nativeShell'>) {}

  openTermsAndConditions(): void {
    this.services.links.openLink(config.clientConfig.termsLink());
  }

  openPrivacyPolicy(): void {
    this.services.links.openLink(config.clientConfig.privacyPolicyLink());
  }

  goToVemoraSite(): void {
    this.services.links.openLink(config.clientConfig.vemoraSitePage());
  }

  /** Opens the doctors' application. On a phone, opens its page in the store. */
  openOtherApp(): void {
    const { nativeShell } = this.services;
    const { otherAppUrl, otherAppAppleUrl, otherAppAndroidUrl } = config.clientConfig;
    const inStore = nativeShell.device.system === 'ios' ? otherAppAppleUrl : otherAppAndroidUrl;
    this.services.links.openLink(nativeShell.isPresent ? inStore : otherAppUrl);
  }
}
