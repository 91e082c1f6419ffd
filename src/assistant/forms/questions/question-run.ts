import { isGoingBack } from '../../chat/chat';
import type { DomService } from '../../chat/dom-service';
import type { MedicalFormSavingService } from '../medical-form-saving-service';
import type { AnsweredQuestion, GivenAnswer } from './answered-question';
import { type FormResult, formResult } from './form-result';
import type { PreparedQuestion } from './prepare-questions';
import { isSameQuestion } from './question-key';
import { inWords, questionTypes } from './question-types';
import { type EarlierForms, isAsked, resumeAnswers, withKeys } from './resume-answers';

interface RunOptions {
  questions: PreparedQuestion[];
  /** Answers to earlier forms of the same care protocol. The `condition` of a question may refer to them. */
  earlierForms?: EarlierForms;
  /** Label of the button that ends the form. */
  doneLabel: string;
  /** Milliseconds for which the bot types before each question. */
  pause: number;
  /** Answers that were stored earlier. The form continues with the question after them. */
  saved: AnsweredQuestion[];
  /** Stores the answers on the device. Without it, they are only in memory. */
  progress?: MedicalFormSavingService;
}

/** Asks the questions of a form one after the other. */
export class QuestionRun {
  readonly answered: AnsweredQuestion[] = [];
  /** Answers that the patient gave before. Each is filled in when its question is asked again. */
  readonly #before: AnsweredQuestion[] = [];
  /** Answer to the current question that the user hasn't confirmed yet. */
  #begun?: AnsweredQuestion;

  constructor(
    private readonly chat: DomService,
    private readonly options: RunOptions,
  ) {}

  async run(): Promise<FormResult> {
    this.#resume();
    for (;;)
      try {
        const question = this.#start();
        if (question) this.#keep(await this.#ask(question));
        else {
          await this.chat.showFormConfirmation({ doneLabel: this.options.doneLabel });
          return formResult(this.answered);
        }
      } catch (reason) {
        if (!isGoingBack(reason)) throw reason;
        this.#undo();
      }
  }

  /** Stores a text that is still being written, so that it isn't lost when the page closes. */
  keepText(): void {
    const written = this.#entered;
    if (this.chat.isWaiting && written?.a !== this.#begun?.a) this.#begin(written);
  }

  get #question(): PreparedQuestion | undefined {
    return this.options.questions[this.answered.length];
  }

  /** Answer to the current question that the user hasn't confirmed yet. For a "freetext" question, this is the content
   *  of the chat's text box. */
  get #entered(): AnsweredQuestion | undefined {
    const [question, { text }] = [this.#question, this.chat];
    if (question?.type !== 'freetext') return this.#begun;
    return text ? { ...question, a: text } : undefined;
  }

  #start(): PreparedQuestion | undefined {
    const question = this.#question;
    this.chat.setQuestionIndex(this.answered.length);
    if (question?.type !== 'freetext') this.chat.removeUserTextarea();
    return question;
  }

  #resume(): void {
    const { earlierForms, progress, questions } = this.options;
    const saved = withKeys(this.options.saved);
    const resumed = resumeAnswers(questions, saved, earlierForms);
    this.answered.push(...resumed);
    this.#before.push(...(progress?.read().begunQuestions ?? []));
    this.#before.push(...saved.filter((one) => !one.skipped && !resumed.some((other) => isSameQuestion(one, other))));
    // Some earlier answers belong to questions that are asked again. `#begin` stores them as part of `#before`. It gets
    // `undefined`, because the patient hasn't begun to answer a question yet.
    this.#begin(undefined);
    // Deletes the same answers from the list of answered questions. `#begin` is called before this, because they would
    // otherwise be lost if the page closed between the two calls.
    progress?.keepQuestions(resumed);
    for (const [index, { a = '', q, skipped }] of resumed.entries()) {
      if (skipped) continue;
      this.chat.setQuestionIndex(index);
      this.chat.addText(q, 'bot');
      this.chat.addText(a, 'user');
    }
  }

  async #ask(question: PreparedQuestion): Promise<AnsweredQuestion> {
    if (!isAsked(question, this.answered, this.options.earlierForms)) return { ...question, skipped: true };
    await this.chat.botBubble(question.q, this.options.pause);
    const type = questionTypes[question.type];
    if (!type) return question;
    const place = this.#before.findLastIndex((one) => isSameQuestion(one, question));
    this.#begin(place < 0 ? undefined : this.#before.splice(place, 1)[0]);
    const keep = (begun: GivenAnswer) => this.#begin({ ...question, ...begun });
    const answer = inWords(question, await type.ask(this.chat, question, this.#begun, keep));
    this.#begin(undefined);
    await this.chat.userBubble(answer.a!);
    return { ...question, ...answer };
  }

  #begin(begun?: AnsweredQuestion): void {
    this.#begun = begun;
    this.options.progress?.keepBegun(begun ? [...this.#before, begun] : this.#before);
  }

  #keep(question: AnsweredQuestion): void {
    this.answered.push(question);
    this.options.progress?.saveQuestion(question);
  }

  /** Goes back to the last question that the user has answered. */
  #undo(): void {
    const { chat, options } = this;
    // Keeps the unconfirmed answer to the current question, so that it is filled in when the question is asked again.
    const entered = this.#entered;
    if (entered) this.#before.push(entered);
    for (let isAnswer = false; !isAnswer && this.answered.length; ) {
      chat.removeQuestion(this.answered.length);
      const question = this.answered.pop()!;
      options.progress?.removeLastQuestion();
      isAnswer = !question.skipped && question.type in questionTypes;
      if (isAnswer) this.#before.push(question);
    }
    this.#begin(undefined);
  }
}
