/*
 * Holds the state of a short tour of help cards. The constructor fixes the list of cards, and
 * `current` moves through it until the last one, where continuing leaves the tour just as skipping
 * does.
 */
import { takesCases } from '../../doctors';
import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';

interface HelpCard {
  title: string;
  text: string;
  picture: 'find' | 'case' | 'symptoms';
}

/** Explains on several cards what conversations can be used for. */
export class MessagesHelpViewModel extends ViewModel {
  current = 0;
  readonly cards: HelpCard[];

  constructor(private readonly services: Pick<Services, 'navigation' | 'verifiedDoctorService'>) {
    super();
    const cards: HelpCard[] = [
      { title: texts.helpMessagesTitle1, text: texts.helpMessagesText1, picture: 'find' },
      { title: texts.helpMessagesTitle2, text: texts.helpMessagesText2, picture: 'case' },
      { title: texts.helpMessagesTitle3, text: texts.helpMessagesText3, picture: 'symptoms' },
    ];
    // The country is read once, so the list doesn't change during the tour. Without cases two
    // cards remain, and `lastSlide` is true at index 1 instead of 2.
    const isCaseTaken = takesCases(services.verifiedDoctorService.getCurrentCountry());
    this.cards = cards.filter(({ picture }) => picture !== 'case' || isCaseTaken);
  }

  get lastSlide(): boolean {
    return this.current === this.cards.length - 1;
  }

  get continueText(): string {
    return this.lastSlide ? texts.gotIt : texts.continue;
  }

  onContinue(): void {
    // Going back on the last card also keeps `current` from passing the end of `cards`.
    if (this.lastSlide) this.services.navigation.goBack(1);
    else this.current++;
  }

  onSkip(): void {
    this.services.navigation.goBack(1);
  }
}
