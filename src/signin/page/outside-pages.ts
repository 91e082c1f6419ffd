import { config } from '../../config';
import type { SignInServices } from '../services';

/** Pages of the company and its other application. */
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

  /** the doctors' application */
  openOtherApp(): void {
    const { nativeShell } = this.services;
    const { otherAppUrl, otherAppAppleUrl, otherAppAndroidUrl } = config.clientConfig;
    const inStore = nativeShell.device.system === 'ios' ? otherAppAppleUrl : otherAppAndroidUrl;
    this.services.links.openLink(nativeShell.isPresent ? inStore : otherAppUrl);
  }
}
