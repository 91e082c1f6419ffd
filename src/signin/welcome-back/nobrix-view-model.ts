import { config } from '../../config';
import { pageValues } from '../page-values';
import { WelcomeBackViewModel } from './welcome-back-view-model';

/** Returns the address of the page where users of the partner "nobrix" sign in. Empty if this deployment has no such
 *  partner. */
export function nobrixAddress(): string {
  const { nobrixURLProd, nobrixURLStage } = config.clientConfig;
  const ofEdition = config.vemoraEnvironment === 'production' ? nobrixURLProd : nobrixURLStage;
  return ofEdition || pageValues.nobrixURL;
}

/** View model of the screen for a user who has signed out, and whose account is at the partner "nobrix". The button
 *  opens the partner's own sign-in page, which leads back to the application after the sign-in. */
export class NobrixSignOutViewModel extends WelcomeBackViewModel {
  next(): void {
    const { links, page } = this.services;
    links.openLink(nobrixAddress(), page.isNativeShell ? '_system' : '_self');
  }
}
