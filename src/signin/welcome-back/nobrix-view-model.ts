import { config } from '../../config';
import { pageValues } from '../page-values';
import { WelcomeBackViewModel } from './welcome-back-view-model';

/** Where the partner's users sign in. Empty: this deployment has no such partner. */
export function nobrixAddress(): string {
  const { nobrixURLProd, nobrixURLStage } = config.clientConfig;
  const ofEdition = config.vemoraEnvironment === 'production' ? nobrixURLProd : nobrixURLStage;
  return ofEdition || pageValues.nobrixURL;
}

/** The partner's own pages sign the user in and come back here. */
export class NobrixSignOutViewModel extends WelcomeBackViewModel {
  next(): void {
    const { links, page } = this.services;
    links.openLink(nobrixAddress(), page.isNativeShell ? '_system' : '_self');
  }
}
