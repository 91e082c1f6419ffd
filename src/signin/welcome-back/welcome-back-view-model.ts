import { getLanguageText, texts } from '../../localization';
import { getUserEmail } from '../../shell/helpers/email';
import { openLanguages } from '../language/language-view-model';
import { SignInForm } from '../main/sign-in-form';
import type { SignInServices } from '../services';

/** Greets the user who signed in last on this device. */
export abstract class WelcomeBackViewModel extends SignInForm {
  /** e-mail address of the user who signed in last, even if another one was typed on this page */
  readonly email = getUserEmail();
  readonly name: string;
  readonly initials: string;
  readonly visibleInitials: boolean;
  /** name of the user's language, for the button that changes it */
  readonly language: string;

  constructor(services: SignInServices) {
    super(services);
    const { languageService, visitor } = services;
    this.name = getLanguageText(visitor.name);
    this.initials = visitor.getInitials();
    this.visibleInitials = this.name !== texts.clientAnonymous;
    this.language = languageService.userLanguageName;
  }

  abstract next(): Promise<void> | void;

  changeLanguage(): void {
    this.abandon();
    openLanguages(this.services);
  }

  switchAccount(): void {
    this.navigateToLoginMain();
  }
}
