/*
 * Lets the visitor pick another language and hands the change to the language service.
 * `openLanguages` builds a new model for each opening, so the marked language is read afresh.
 */
import { ViewModel } from '../../toolkit';
import type { SignInServices } from '../services';
import { languageView } from './views';

/** List of the languages in which the page can be read. */
export class LanguageViewModel extends ViewModel {
  readonly languages: { id: string; text: string }[];
  currentLanguageId: string;
  #isChanging = false;

  constructor(private readonly services: SignInServices) {
    super();
    this.languages = services.languageService.languages;
    this.currentLanguageId = services.languageService.userLanguage;
  }

  /** Reloads the page in the chosen language. */
  async select(id: string): Promise<void> {
    const before = this.currentLanguageId;
    // A second choice is ignored while the first is under way, and so is the current language.
    if (this.#isChanging || id === before) return;
    this.#isChanging = true;
    // Marks the choice at once; a failure below restores the previous mark and shows the error.
    this.currentLanguageId = id;
    try {
      await this.services.languageService.changeLanguage(id);
    } catch (error) {
      this.currentLanguageId = before;
      this.services.messages.showError(error);
    } finally {
      this.#isChanging = false;
    }
  }
}

export function openLanguages(services: SignInServices): void {
  services.navigation.navigate({ view: languageView, viewModel: new LanguageViewModel(services) });
}
