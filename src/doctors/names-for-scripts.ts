import { addNames } from '../shell/helpers/add-names';
import type { Services } from '../shell/services';
import { TermsQuestion } from './protocols/catalogue/terms-question';
import type { ProtocolCatalogEntry } from './protocols/model/installed-protocol';

/** What scripts of editions find of the apps beside what the application calls itself. */
export function publishForScripts(services: Services): void {
  addNames(services.protocolService, {
    createPrivacyViewModel: (entry: ProtocolCatalogEntry) => Object.assign(new TermsQuestion(services), { entry }),
  });
}
