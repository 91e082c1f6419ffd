import { config } from '../../config';
import { WelcomeBackViewModel } from './welcome-back-view-model';

/** The partner's own pages sign the user in and come back here. */
export class NobrixSignOutViewModel extends WelcomeBackViewModel {
  next(): void {
    const { links, page } = this.services;
    const { nobrixURLProd, nobrixURLStage } = config.clientConfig;
    const address = config.vemoraEnvironment === 'production' ? nobrixURLProd : nobrixURLStage;
    if (address) links.openLink(address, page.isNativeShell ? '_system' : '_self');
  }
}
