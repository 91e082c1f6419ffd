import type { ImageRecord } from '../../documents';
import { formatDate, scheduledDatesHelper, texts } from '../../localization';
import type { ChosenDoctor } from '../../messages';
import { readNumber } from '../../shell/forms/read-number';
import { isBirthYear } from '../../shell/helpers/birth-year';
import type { Services } from '../../shell/services';
import { BACK } from '../../toolkit';
import type { BotDetail } from '../model/bot-summary';
import { inLanguage } from '../model/language-map';
import CarouselAnswer from './answers/CarouselAnswer.vue';
import type { Carousel } from './answers/carousel';
import DateAnswer from './answers/DateAnswer.vue';
import FilesAnswer from './answers/FilesAnswer.vue';
import { FilesAnswerViewModel } from './answers/files-answer-view-model';
import MultiChoice from './answers/MultiChoice.vue';
import SelectButtons from './answers/SelectButtons.vue';
import SignatureAnswer from './answers/SignatureAnswer.vue';
import SingleButton from './answers/SingleButton.vue';
import YearAnswer from './answers/YearAnswer.vue';
import { Chat } from './chat';
import { FormSelectValueViewModel } from './select-value/form-select-value-view-model';
import { formSelectValueView } from './select-value/view';

export type Choice = string | { text: string; id?: string; keep?: boolean };

interface ButtonOptions {
  minText?: string;
  maxText?: string;
  /** Number of the button that is marked at first, counted from 1. */
  chosen?: number;
  /** Called when the user makes a choice that they haven't confirmed yet. */
  onChange?(place: number): void;
}

interface MultiChoiceOptions {
  noneOfTheseText?: string;
  /** Indexes of the rows that are selected at first, counted from 0. */
  chosen?: number[];
  onChange?(places: number[]): void;
}

/** Item of a multiple-choice list, with its number in the list (`res`, from 1). All items of the list get a number,
 *  also those that the patient hasn't chosen. */
type Answered<Suggestion> = Suggestion & { res: number };

/** Returns what the user has chosen on the cards of `renderCarousel`, in the user's language. The choice "none of
 *  these" is left out. */
const chosenNames = ({ answer }: { answer: BotDetail['answer'] }): string[] =>
  answer.present.flatMap((name) => (typeof name === 'object' && 'noneOfTheseAnswer' in name ? [] : inLanguage(name)));

const textOf = (choice: Choice): string => (typeof choice === 'string' ? choice : choice.text);

/** Chat with controls for all kinds of answers. */
export class DomService extends Chat {
  readonly #services: Services;

  constructor(services: Services) {
    super();
    this.#services = services;
  }

  /** Resolves with the number of the pressed button, from 1. */
  async createSelectButtons(choices: Choice[], doesEcho = true, options: ButtonOptions = {}): Promise<number> {
    const place = await this.ask<number>(SelectButtons, { ...options, labels: choices.map(textOf) });
    const choice = choices[place - 1]!;
    if (typeof choice === 'string' ? doesEcho : choice.keep) await this.userBubble(textOf(choice));
    return place;
  }

  /** Asks for one of a question's choices, or for a value on a scale. The choice doesn't appear as a bubble. */
  async createButtonSelector(
    question: { choices?: Choice[]; minText?: string; maxText?: string },
    isRange = false,
    options: Pick<ButtonOptions, 'chosen' | 'onChange'> = {},
  ): Promise<{ res: number; text: string }> {
    const { choices = [], maxText, minText } = question;
    const res = await this.createSelectButtons(choices, false, { ...options, ...(isRange && { maxText, minText }) });
    return { res, text: textOf(choices[res - 1]!) };
  }

  async askMultiChoice<Suggestion extends { name: string }>(
    suggestions: Suggestion[],
    doesEcho = true,
    { chosen = [], noneOfTheseText = texts.noneOfThese, onChange }: MultiChoiceOptions = {},
  ): Promise<{ positive: Answered<Suggestion>[]; negative: Answered<Suggestion>[] }> {
    const labels = suggestions.map(({ name }) => name);
    const places = await this.ask<number[]>(MultiChoice, { chosen, labels, noneOfTheseText, onChange });
    const answered = suggestions.map((suggestion, index) => ({ ...suggestion, res: index + 1 }));
    const positive = answered.filter((_, index) => places.includes(index));
    if (doesEcho) await this.userBubble(positive.map(({ name }) => name).join(', ') || texts.noneOfThese);
    return { positive, negative: answered.filter((_, index) => !places.includes(index)) };
  }

  askAdditionalSymptoms<Suggestion extends { name: string }>(suggestions: Suggestion[]) {
    return this.askMultiChoice(suggestions);
  }

  /** Asks for a year of birth, again and again until it is valid. */
  async readYear(initial?: number): Promise<number> {
    for (let entry = initial === undefined ? '' : String(initial); ; ) {
      entry = await this.ask<string>(YearAnswer, { initial: entry });
      const year = readNumber(entry);
      if (year && isBirthYear(year)) {
        await this.userBubble(entry);
        return year;
      }
      await this.botBubble(entry ? `${texts.theYear} ${entry} ${texts.isInvalid}.` : texts.enterValidBirthYear);
    }
  }

  /** Asks a question whose choices are on several cards side by side. */
  async renderCarousel<Result extends Parameters<typeof chosenNames>[0]>(carousel: Carousel<Result>): Promise<Result> {
    await this.botBubble(carousel.question, 300);
    const answer = this.ask<Result>(CarouselAnswer, { carousel });
    carousel.bind('complete', ({ result }) => this.answer(result));
    const result = await answer;
    await this.userBubble(chosenNames(result).join(', ') || texts.noneOfThese);
    return result;
  }

  /** Asks for an answer in writing. `text` is what the text box contains at first. */
  createTextInputPersistent(text?: string): Promise<{ text: string }> {
    this.widget = undefined;
    this.isWriting = true;
    // Without `text`, the box keeps what a quick user may have typed already.
    if (text !== undefined) this.text = text;
    return this.updateCurrentClosure();
  }

  sendText(): void {
    const { text } = this;
    if (!this.isWaiting) return;
    if (!text) {
      void this.#services.dialogs.showMessage(texts.enterTextWarning);
      return;
    }
    this.text = '';
    this.answer({ text });
  }

  removeUserTextarea(): void {
    this.isWriting = false;
  }

  /** Asks for a signature. Resolves with its picture as a data URL. */
  createSignatureField(signed?: string, onChange?: (picture?: string) => void): Promise<string> {
    const onEmpty = () => void this.#services.dialogs.showMessage(texts.emptyMedicalFormSignature);
    return this.ask(SignatureAnswer, { onEmpty, signed, onChange });
  }

  selectDoctor(chosen?: ChosenDoctor): Promise<ChosenDoctor> {
    const press = () => {
      const messages = this.#services.moduleService.getModuleByName('messages')!;
      void messages.selectDoctorView((doctor) => {
        this.#services.navigation.navigate(BACK);
        this.answer(doctor);
      });
    };
    const before = chosen && { text: chosen.name, keep: () => this.answer(chosen) };
    return this.ask(SingleButton, { label: texts.select, press, before });
  }

  /** Asks for values of a long list, which opens in a view of its own. */
  openSelectView(
    values: string[],
    isMultiple = false,
    chosen: string[] = [],
  ): Promise<{ text: string; values: string[] }> {
    const { dialogs, navigation, viewService } = this.#services;
    const press = () => {
      const list = new FormSelectValueViewModel({ dialogs }, values, isMultiple, chosen);
      list.bind('done', (answer) => {
        navigation.navigate(BACK);
        this.answer(answer);
      });
      viewService.navigateToView(formSelectValueView, list);
    };
    const text = chosen.join(', ');
    const before = text ? { text, keep: () => this.answer({ text, values: chosen }) } : undefined;
    return this.ask(SingleButton, { label: texts.select, press, before });
  }

  /** Asks for documents, which are uploaded. */
  selectFiles({
    uploadRequired = false,
    answerImages = [],
    onChange,
  }: {
    uploadRequired?: boolean;
    answerImages?: ImageRecord[];
    /** Called when documents were added or removed, before the user confirms them. */
    onChange?(images: ImageRecord[]): void;
  } = {}): Promise<{ answerImages: ImageRecord[] }> {
    const vm = new FilesAnswerViewModel(this.#services, uploadRequired, answerImages, onChange);
    return this.ask(FilesAnswer, { vm });
  }

  /** Asks for a date. `initial` is an earlier answer. */
  async selectDate(
    initial?: string,
    onChange?: (date?: Date) => void,
  ): Promise<{ text: string; answerData: { date: string } }> {
    const onInvalid = () => void this.#services.dialogs.showMessage(texts.enterValidDateValue);
    const date = await this.ask<Date>(DateAnswer, { initial, onInvalid, onChange });
    return { text: formatDate(date, scheduledDatesHelper.FORMAT7), answerData: { date: date.toISOString() } };
  }

  /** Shows the button that ends the form. Resolves when the user presses it. */
  async showFormConfirmation({ doneLabel }: { doneLabel: string }): Promise<void> {
    await this.botBubble(texts.confirmSendMedicalForm, 100);
    await this.ask(SingleButton, { label: doneLabel, press: () => this.answer(), isLast: true });
  }
}
