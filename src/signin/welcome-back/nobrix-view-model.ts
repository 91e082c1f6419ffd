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

/** Greets a user of the partner. The user signs in on the partner's own pages, which then lead back to this page. */
export class NobrixSignOutViewModel extends WelcomeBackViewModel {
  next(): void {
    const { links, page } = this.services;
    links.openLink(nobrixAddress(), page.isNativeShell ? '_system' : '_self');
  }
}
