import { texts } from '../../../localization';
import { hasUnicode } from '../../../shell/helpers/character-references';
import { NameSearch } from '../../../shell/search/name-search';
import type { Services } from '../../../shell/services';
import { BACK } from '../../../toolkit';

interface Named {
  name: string;
}

/** Search for a symptom to add to the interview. */
export class BotSymptomSearchViewModel extends NameSearch<Named> {
  /** Undefined if the patient has gone back without a choice. */
  chosen?: string;

  constructor(private readonly services: Pick<Services, 'appState' | 'autoCompleteService' | 'navigation'>) {
    super(services, { kind: 'symptom', read: (found: Named[]) => found });
  }

  /** Returns whether the patient can add their own words as a symptom. The service doesn't understand words with
   *  Cyrillic or accented letters. */
  get customSymptomVisible(): boolean {
    // As long as nothing is entered, the language decides: patients who use the application in Bulgarian will probably
    // write in Cyrillic.
    return this.name.trim() ? !hasUnicode(this.name) : texts._language !== 'bg';
  }

  addCurrentName(): void {
    this.addSelectedName({ name: this.name });
  }

  addSelectedName({ name }: Named): void {
    this.chosen = name.trim();
    this.navigateBack();
  }

  navigateBack(): void {
    this.services.navigation.navigate(BACK);
  }
}
