import { watch } from 'vue';
import { texts } from '../../localization';
import { openLanguages } from '../language/language-view-model';
import { pageValues } from '../page-values';
import { AccountForm, type Done } from '../parts/account-form';
import type { SignInServices } from '../services';
import { getInitialView } from '../start/first-view';
import type { AnsweredForm } from '../user-data';
import { buildAnswer } from './blocks/build-answer';
import { type Conditions, convertBlocks } from './blocks/convert-block';
import { type Entries, type Entry, type FormBlock, withInner } from './blocks/form-block';
import { parseFormOptions } from './blocks/localize';
import { isQuestion, problemOf, readAnswers, say, type Words } from './blocks/read-entry';
import { visibleBlocks } from './blocks/visible-blocks';
import { noteEntries, noteFormVisit, readEntries } from './form-visit';
import type { LoginFormDefinition } from './login-form';

/** A form that a doctor has patients fill in: before they sign in, or after their profile. */
export class LoginFormViewModel extends AccountForm<{ done: Done }> {
  /** name of the page's language */
  readonly language: string;
  readonly heading: string;
  /** A new patient can go on without it. */
  readonly canSkip: boolean;
  readonly entries: Entries;
  /** of the last attempt, by block */
  problems: Record<string, { text: string; entry?: Entry }> = {};
  /** Leads on whoever was sent here on the way to an account. */
  goOn?: () => unknown;
  readonly #definition: LoginFormDefinition;
  readonly #blocks: FormBlock[];
  readonly #conditions: Conditions = {};
  readonly #words: Words;

  constructor(
    services: SignInServices,
    readonly type: LoginFormDefinition['type'],
  ) {
    super(services);
    this.language = services.languageService.userLanguageName;
    this.#definition = pageValues[`${type}Form`] ?? { id: '', type };
    const { blocks, isRequired } = this.#definition;
    // The service may write null for what a form doesn't have.
    const options = this.#definition.options ?? {};
    this.canSkip = !isRequired;
    this.#words = parseFormOptions(options);
    this.#blocks = convertBlocks(blocks ?? [], this.#conditions, options);
    this.heading = takeGreeting(this.#blocks) || texts.beforeProceed;
    this.entries = readEntries(this.#definition.id, this.#blocks);
    this.track(() => watch(this.entries, (entries) => noteEntries(this.#definition.id, entries)));
  }

  /** What the person sees after the entries so far. */
  get blocks(): FormBlock[] {
    return visibleBlocks(this.#blocks, this.#conditions, this.entries);
  }

  /** false where the answers send the person elsewhere */
  get canGoOn(): boolean {
    return !withInner(this.blocks).some(({ name }) => name === 'redirect');
  }

  /** The last block names the button. */
  get nextButtonText(): string {
    const { buttonText, nextBtnLabel } = withInner(this.blocks).at(-1)?.attributes ?? {};
    return nextBtnLabel || buttonText || say(this.#words, 'next');
  }

  getSkipButtonText(): string {
    return this.type === 'beforeLogin' ? texts.clientAlreadyHeaveAccount : texts.clientSkip;
  }

  override problemWith(id: string): string {
    const problem = this.problems[id];
    return problem && problem.entry === this.entries[id] ? problem.text : '';
  }

  next(): Promise<void> {
    return this.submit(() => {
      // The enter key sends a form also when its button is gone.
      if (!this.canGoOn) return;
      const questions = withInner(this.blocks).filter(isQuestion);
      this.problems = Object.fromEntries(
        questions.flatMap((block) => {
          const entry = this.entries[block.id];
          const text = problemOf(block, entry, this.#words);
          return text ? [[block.id, { text, entry }]] : [];
        }),
      );
      if (Object.keys(this.problems).length) return;
      const answers = readAnswers(questions, this.entries);
      this.#keep(questions.flatMap((block) => buildAnswer(block, answers) ?? []));
      return () => this.#leave();
    });
  }

  /** Goes on without an answer, or to the sign-in of somebody who has an account. */
  onSkip(): Promise<void> {
    return this.submit(() => {
      if (this.type === 'beforeLogin') return () => this.#openSignIn();
      this.#keep(undefined);
      return () => this.#leave();
    });
  }

  changeLanguage(): void {
    this.abandon();
    openLanguages(this.services);
  }

  /** Clinics write the forms: what they name must not put another page in the place of the sign-in. */
  openLink(address: string): void {
    this.services.links.openLink(address, '_blank', 'noopener');
  }

  override onNavigateBack(): void {
    super.onNavigateBack();
    this.goOn = undefined;
  }

  /** Answers go to the service with the e-mail code, the new account or the profile. */
  #keep(answers: AnsweredForm['answers'] | undefined): void {
    const { id } = this.#definition;
    const others = (pageValues.loginForms ?? []).filter((form) => form.id !== id);
    pageValues.loginForms = answers ? [...others, { id, type: this.type, answers }] : others;
    noteFormVisit({ answered: pageValues.loginForms });
  }

  async #leave(): Promise<void> {
    if (this.type === 'beforeLogin') return void (await (this.goOn ? this.goOn() : this.#openSignIn()));
    const done: Done = {};
    this.trigger('done', done);
    await done.until;
  }

  #openSignIn(): Promise<unknown> {
    return this.services.navigation.open(getInitialView(this.services, true));
  }
}

/** The words that a form begins with are its heading. */
function takeGreeting(blocks: FormBlock[]): string {
  const [first] = blocks;
  if (first?.name !== 'welcome-screen') return '';
  const { description, label } = first.attributes;
  first.attributes.label = '';
  if (!description) blocks.shift();
  return label;
}
