import { addNames } from '../shell/helpers/add-names';
import type { Services } from '../shell/services';
import { TermsQuestion } from './protocols/catalogue/terms-question';
import type { ProtocolCatalogEntry } from './protocols/model/installed-protocol';

/** What scripts of editions find of the apps beside what the application calls itself. */
export function publishForScripts(services: Services): void {
  const { protocolService, viewService } = services;
  /** The catalogue that is open draws the question. */
  const terms = () => (viewService.getCurrentViewModel() as { terms?: TermsQuestion } | undefined)?.terms;
  addNames(protocolService, {
    showTermsAndConditions: async (entry: ProtocolCatalogEntry) =>
      !entry.termsLink || Boolean(await terms()?.ask(entry)),
    createPrivacyViewModel: (entry: ProtocolCatalogEntry) => Object.assign(new TermsQuestion(services), { entry }),
  });
}
