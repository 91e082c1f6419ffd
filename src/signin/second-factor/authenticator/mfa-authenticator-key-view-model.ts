import { pageValues } from '../../page-values';
import type { SignInServices } from '../../services';
import { StepViewModel } from '../step-view-model';

/** Time in milliseconds for which the button confirms that the key was copied. */
const COPIED = 1500;

/** Shows the secret key that an authenticator app needs, as text, as a link and as a QR code. */
export class MfaAuthenticatorKeyViewModel extends StepViewModel {
  copied = false;
  /** true on a phone: the authenticator app is on the same device, so its camera can't scan the QR code */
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
    // The browser may refuse access to the clipboard. Then nothing happens, because the user can still read and type
    // the key.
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
    // Opens the link in this window. The authenticator app handles it, so a new window would stay empty.
    this.services.links.openLink(this.authLink, '_self');
  }

  next(): void {
    this.trigger('next', {});
  }
}

/** Returns the link that adds the account and its secret key to an authenticator app. */
export function authenticatorLink(productName: string, email: string, secret: string): string {
  const product = encodeURIComponent(productName);
  // Escapes only the characters that would break the link. "@" stays as it is, because authenticator apps would show
  // "%40" in its place.
  const account = email.replace(/[?#&%]/g, encodeURIComponent);
  return `otpauth://totp/${product}:${account}?secret=${secret}&issuer=${product}`;
}
