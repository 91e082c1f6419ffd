import { texts } from '../../../localization';
import { hasUnicode } from '../../../shell/helpers/character-references';
import { NameSearch } from '../../../shell/search/name-search';
import type { Services } from '../../../shell/services';
import { BACK } from '../../../toolkit';

interface Named {
  name: string;
}

/** Finds one symptom for the interview. */
export class BotSymptomSearchViewModel extends NameSearch<Named> {
  /** nothing when the patient has turned back */
  chosen?: string;

  constructor(private readonly services: Pick<Services, 'appState' | 'autoCompleteService' | 'navigation'>) {
    super(services, { kind: 'symptom', read: (found: Named[]) => found });
  }

  /** The service understands free words only in plain letters. */
  get customSymptomVisible(): boolean {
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
