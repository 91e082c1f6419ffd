/*
 * Connects the button of each outside provider's screen with the matching login method that the
 * base class inherits, and passes on its promise.
 */
import { WelcomeBackViewModel } from './welcome-back-view-model';

export class GoogleSignOutViewModel extends WelcomeBackViewModel {
  next(): Promise<void> {
    return this.loginGoogle();
  }
}

export class FacebookSignOutViewModel extends WelcomeBackViewModel {
  next(): Promise<void> {
    return this.loginFacebook();
  }
}

export class AppleSignOutViewModel extends WelcomeBackViewModel {
  next(): Promise<void> {
    return this.loginApple();
  }
}
