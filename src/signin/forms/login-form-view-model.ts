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

/** Form with questions for new patients. `type` decides whether it is shown before the sign-in or after the profile
 *  form. */
export class LoginFormViewModel extends AccountForm<{ done: Done }> {
  /** name of the user's language, for the button that changes it */
  readonly language: string;
  readonly heading: string;
  /** true if a new patient may skip the form */
  readonly canSkip: boolean;
  readonly entries: Entries;
  /** Error messages by the id of their block. Each is shown until the user changes the refused `entry`. */
  problems: Record<string, { text: string; entry?: Entry }> = {};
  /** opens the view that follows the form; set by `askForForm`, and otherwise undefined */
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
    // The service may send null for missing options.
    const options = this.#definition.options ?? {};
    this.canSkip = !isRequired;
    this.#words = parseFormOptions(options);
    this.#blocks = convertBlocks(blocks ?? [], this.#conditions, options);
    this.heading = takeGreeting(this.#blocks) || texts.beforeProceed;
    this.entries = readEntries(this.#definition.id, this.#blocks);
    this.track(() => watch(this.entries, (entries) => noteEntries(this.#definition.id, entries)));
  }

  /** Blocks that are visible with the answers given so far. */
  get blocks(): FormBlock[] {
    return visibleBlocks(this.#blocks, this.#conditions, this.entries);
  }

  /** False if the answers lead to a notice that this person should get help elsewhere, for example in a hospital or on
   *  another website. The form then can't be submitted. */
  get canGoOn(): boolean {
    return !withInner(this.blocks).some(({ name }) => name === 'redirect');
  }

  /** Label of the button below the form. The last visible block can set it. */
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
      // The Enter key submits the form even if its button is hidden.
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

  /** Skips the form. If it is shown before the sign-in, opens the sign-in view for people who already have an
   *  account. */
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

  openLink(address: string): void {
    // Without `noopener`, the linked page could replace this one with a fake sign-in page.
    this.services.links.openLink(address, '_blank', 'noopener');
  }

  override onNavigateBack(): void {
    super.onNavigateBack();
    this.goOn = undefined;
  }

  /** Keeps the answers for later requests, such as the one that creates the account. */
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

/** Returns the greeting for the screen's heading, and removes it from `blocks`. */
function takeGreeting(blocks: FormBlock[]): string {
  const [first] = blocks;
  if (first?.name !== 'welcome-screen') return '';
  const { description, label } = first.attributes;
  first.attributes.label = '';
  if (!description) blocks.shift();
  return label;
}
