import { config } from '../../config';
import type { SignInServices } from '../services';

/** Pages of the company and its other application. */
export class OutsidePages {
  constructor(private readonly services: Pick<SignInServices, 'links' | 'nativeShell'>) {}

  openTermsAndConditions(): void {
    this.#open(config.clientConfig.termsLink());
  }

  openPrivacyPolicy(): void {
    this.#open(config.clientConfig.privacyPolicyLink());
  }

  goToVemoraSite(): void {
    this.#open(config.clientConfig.vemoraSitePage());
  }

  /** the doctors' application */
  openOtherApp(): void {
    const { nativeShell } = this.services;
    const { otherAppUrl, otherAppAppleUrl, otherAppAndroidUrl } = config.clientConfig;
    const inStore = nativeShell.device.system === 'ios' ? otherAppAppleUrl : otherAppAndroidUrl;
    this.#open(nativeShell.isPresent ? inStore : otherAppUrl);
  }

  /** Editions leave some of them out. */
  #open(address: string): void {
    if (address) this.services.links.openLink(address);
  }
}
