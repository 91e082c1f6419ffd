import { activation } from './activation';
import { essentials } from './essentials';
import type { SignInFeature } from './feature';
import { forms } from './forms';
import { language } from './language';
import { main } from './main';
import { resetPassword } from './reset-password';
import { secondFactor } from './second-factor';
import { signUp } from './sign-up';
import { terms } from './terms';
import { welcomeBack } from './welcome-back';

/** All features of the page. Their order matters: if several features return a `firstView`, the first one in this list
 *  decides. */
export const features: SignInFeature[] = [
  forms,
  activation,
  secondFactor,
  welcomeBack,
  main,
  signUp,
  essentials,
  terms,
  resetPassword,
  language,
];
