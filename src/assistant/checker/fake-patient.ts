import { vi } from 'vitest';
import type { DomService } from '../chat/dom-service';
import type { ChoiceCarouselViewModel } from './interview/choice-carousel-view-model';

interface Widget {
  labels?: string[];
  carousel?: ChoiceCarouselViewModel;
}

/** Simulates a patient who answers the bot, for tests with fake timers. */
export class FakePatient {
  constructor(private readonly chat: DomService) {}

  /** Gives one answer to each of the bot's next questions. An array selects several choices of the same question. */
  async answer(...answers: (string | string[])[]): Promise<void> {
    for (const answer of answers) {
      const { carousel, labels } = await this.#widget();
      if (carousel) this.#mark(carousel, [answer].flat());
      else if (Array.isArray(answer)) this.chat.answer(answer.map((label) => placeOf(label, labels)));
      else this.chat.answer(labels ? placeOf(answer, labels) + 1 : answer);
    }
    await this.listen();
  }

  /** Waits until the bot has stopped talking. */
  async listen(): Promise<void> {
    await vi.advanceTimersByTimeAsync(5000);
  }

  /** Labels of the buttons that can be pressed now. */
  get choices(): string[] | undefined {
    return (this.chat.widget?.props as Widget | undefined)?.labels;
  }

  get heard(): (string | undefined)[] {
    return this.chat.groups.filter(({ side }) => side === 'bot').flatMap(({ rows }) => rows.map(({ text }) => text));
  }

  /** Props of the last card. */
  get card(): Record<string, unknown> {
    const { card } = this.chat.groups.findLast(({ side }) => side === 'card')!.rows.at(-1)!;
    return card!.props as Record<string, unknown>;
  }

  async #widget(): Promise<Widget> {
    for (let waited = 0; waited < 100 && !this.chat.widget; waited++) await vi.advanceTimersByTimeAsync(100);
    if (!this.chat.widget) throw new Error(`Nobody asks anything. The bot has said: ${this.heard.join(' / ')}`);
    return this.chat.widget.props;
  }

  #mark(carousel: ChoiceCarouselViewModel, labels: string[]): void {
    const items = carousel.cards.flatMap((card) => card.items);
    for (const label of labels) carousel.onItemClick(items.find(({ text }) => text === label)!);
    for (const _ of carousel.cards) carousel.onButton();
  }
}

function placeOf(label: string, labels: string[] = []): number {
  const place = labels.indexOf(label);
  if (place < 0) throw new Error(`"${label}" can't be chosen, but ${labels.join(', ')}.`);
  return place;
}
