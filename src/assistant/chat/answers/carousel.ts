import type { ObservableObject } from '../../../toolkit';
import type { BotDetail } from '../../model/bot-summary';

interface CarouselCard {
  items: { text: string; isChosen: boolean }[];
  /** what its button says now */
  button: string;
  /** The button stands out. */
  selected: boolean;
}

interface CarouselResult {
  answer: BotDetail['answer'];
}

/** Cards with rows to mark, side by side. Whoever makes it leads through them, and raises "complete" once. */
export interface Carousel<Result extends CarouselResult = CarouselResult>
  extends Pick<ObservableObject<{ complete: { result: Result } }>, 'bind'> {
  question: string;
  cards: CarouselCard[];
  /** the card in sight */
  current: number;
  onItemClick(item: CarouselCard['items'][number]): void;
  onButton(card: CarouselCard): void;
}
