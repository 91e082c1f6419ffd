import { pageValues } from '../../page-values';
import type { SignInServices } from '../../services';
import { StepViewModel } from '../step-view-model';

/** How long the button says that the key was copied. */
const COPIED = 1500;

/** Gives the key of the account to an authenticator app. */
export class MfaAuthenticatorKeyViewModel extends StepViewModel {
  copied = false;
  /** The app is on this device: there is nothing to photograph. */
  readonly isMobileApp: boolean;
  readonly authLink: string;

  constructor(
    services: SignInServices,
    email: string,
    readonly secretCode: string,
  ) {
    super(services);
    this.isMobileApp = services.nativeShell.device.system !== undefined;
    this.authLink = authenticatorLink(pageValues.productName, email, secretCode);
  }

  async onCopyInvitation(): Promise<void> {
    // Without the permission nothing happens: the key can still be read.
    const isCopied = await this.services.nativeShell.copyText(this.secretCode).then(
      () => true,
      () => false,
    );
    if (isCopied) this.showCopied();
  }

  showCopied(): void {
    this.copied = true;
    this.track(() => {
      const timer = setTimeout(() => {
        this.copied = false;
      }, COPIED);
      return () => clearTimeout(timer);
    });
  }

  openAuthenticator(): void {
    // A window of its own would stay behind, empty.
    this.services.links.openLink(this.authLink, '_self');
  }

  next(): void {
    this.trigger('next', {});
  }
}

/** What authenticator apps understand. */
export function authenticatorLink(productName: string, email: string, secret: string): string {
  const product = encodeURIComponent(productName);
  // Only what would end the name or begin a parameter: apps show the address as it stands here.
  const account = email.replace(/[?#&%]/g, encodeURIComponent);
  return `otpauth://totp/${product}:${account}?secret=${secret}&issuer=${product}`;
}
