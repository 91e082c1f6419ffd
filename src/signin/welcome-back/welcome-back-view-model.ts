import { getLanguageText, texts } from '../../localization';
import { SignInForm } from '../main/sign-in-form';
import type { SignInServices } from '../services';

/** Greets whoever signed in last on this device, as the device knew them when the page was opened. */
export abstract class WelcomeBackViewModel extends SignInForm {
  readonly name: string;
  readonly initials: string;
  readonly visibleInitials: boolean;

  constructor(services: SignInServices) {
    super(services);
    const { visitor } = services;
    this.name = getLanguageText(visitor.name);
    this.initials = visitor.getInitials();
    this.visibleInitials = this.name !== texts.clientAnonymous;
  }

  abstract next(): Promise<void> | void;

  switchAccount(): void {
    this.abandon();
    this.services.navigation.navigateToLoginMain();
  }
}
