import { type Component, markRaw } from 'vue';
import { ObservableObject } from '../../toolkit';

/** A component of the conversation. `props` are the component's own. */
interface ChatElement {
  component: Component;
  props: object;
}

/** A bubble with a text, or a card. */
export interface ChatRow {
  key: number;
  /** the question that it belongs to; those of nobody's question stay when questions are taken back */
  questionIndex?: number;
  text?: string;
  card?: ChatElement;
}

/** Bubbles of one side that follow each other. */
export interface ChatGroup {
  key: number;
  side: 'bot' | 'client' | 'card';
  rows: ChatRow[];
}

/** What the user answers with. */
export interface ChatWidget extends ChatElement {
  key: number;
  questionIndex: number;
}

/** Why an answer is refused when the user takes the one before it back. */
const GOING_BACK = { isGoingBack: true } as const;
export const isGoingBack = (reason: unknown): boolean =>
  Boolean((reason as Partial<typeof GOING_BACK> | undefined)?.isGoingBack);

interface Closure {
  resolve(value: unknown): void;
  reject(reason: unknown): void;
}

const never = () => new Promise<never>(() => {});

/** A conversation between a bot and the user: bubbles and cards, and below them at most one control for an answer. Whoever
 *  leads it waits for the promises in turn. After `endRun` those of before never settle, so their run just ends. */
export class Chat extends ObservableObject<{ scroll: object }> {
  /** The newest answer can be taken back. */
  allowUndo = false;
  /** the question that is being asked: all that is drawn belongs to it */
  questionIndex = 0;
  groups: ChatGroup[] = [];
  isTyping = false;
  widget?: ChatWidget;
  /** The text box is there. It stays between questions that are answered in writing. */
  isWriting = false;
  text = '';
  /** The next answer is awaited. */
  isWaiting = false;
  #closure?: Closure;
  #key = 0;
  #run = 0;

  setQuestionIndex(index: number): void {
    this.questionIndex = index;
  }

  /** What was said stays: the user may see it while the view closes. */
  endRun(): void {
    this.#run++;
    this.#takeClosure();
  }

  clearChat(): void {
    this.endRun();
    this.groups = [];
    this.isTyping = false;
    this.removeAnswerArea();
  }

  /** Types for so many milliseconds, or until the promise settles, and says what it was given. A promise may also bring a
   *  record with a `text`, or nothing to say. When it fails, its reason is said. */
  async botBubble<Content>(content: Content | Promise<Content>, delay = 0): Promise<Content> {
    const pause = delay && new Promise((resolve) => setTimeout(resolve, delay));
    try {
      const said = delay || content instanceof Promise ? await this.#type(content, pause) : content;
      this.#say(said);
      return said;
    } catch (reason) {
      this.#say(reason);
      throw reason;
    }
  }

  async userBubble(text: string): Promise<string> {
    this.addText(text, 'user');
    return text;
  }

  addText(text: string, who: 'bot' | 'user'): void {
    if (text) this.#add(who === 'bot' ? 'bot' : 'client', { questionIndex: this.questionIndex, text });
  }

  /** For what isn't true any more. */
  withdraw(text: string): void {
    this.#keepRows((row) => row.text !== text);
  }

  /** A card stands by itself, and outlives the questions around it. Answers how to remove it. */
  showCard(component: Component, props: object = {}): () => void {
    const { key } = this.#add('card', { card: markRaw({ component, props }) });
    return () => this.#keepRows((row) => row.key !== key);
  }

  /** Draws a control below the messages, and answers what it emits as "answer". */
  ask<Answer>(component: Component, props: object = {}): Promise<Answer> {
    this.removeAnswerArea();
    const { questionIndex } = this;
    this.widget = markRaw({ component, props, questionIndex, key: ++this.#key });
    return this.updateCurrentClosure();
  }

  /** The answer that everybody waits for from now on. */
  updateCurrentClosure<Answer>(): Promise<Answer> {
    this.isWaiting = true;
    return new Promise((resolve, reject) => {
      this.#closure = { resolve: resolve as Closure['resolve'], reject };
    });
  }

  /** The user has answered. A second press does nothing. */
  answer(value?: unknown): void {
    const closure = this.#takeClosure();
    this.widget = undefined;
    closure?.resolve(value);
  }

  /** The user takes the last answer back. Does nothing while nobody waits for an answer. */
  onUndo(): void {
    this.#takeClosure()?.reject(GOING_BACK);
  }

  /** Takes away the question that is being asked, and the one before it with its answer. */
  removeQuestion(index: number): void {
    this.removeAnswerArea();
    this.#keepRows(({ questionIndex }) => questionIndex !== index && questionIndex !== index - 1);
  }

  removeAnswerArea(): void {
    this.widget = undefined;
    this.isWriting = false;
    this.text = '';
  }

  scrollToAbsoluteBottom(): void {
    this.trigger('scroll', {});
  }

  #takeClosure(): Closure | undefined {
    const closure = this.#closure;
    this.#closure = undefined;
    this.isWaiting = false;
    return closure;
  }

  async #type<Content>(content: Content | Promise<Content>, pause: unknown): Promise<Content> {
    const run = this.#run;
    this.isTyping = true;
    try {
      await pause;
      return await content;
    } finally {
      if (run !== this.#run) await never();
      this.isTyping = false;
    }
  }

  #say(said: unknown): void {
    const text = (said as { text?: unknown } | undefined)?.text ?? said;
    if (typeof text === 'string') this.addText(text, 'bot');
  }

  #add(side: ChatGroup['side'], fields: Omit<ChatRow, 'key'>): ChatRow {
    const row = { ...fields, key: ++this.#key };
    const last = this.groups.at(-1);
    if (last?.side === side) last.rows.push(row);
    else this.groups.push({ key: row.key, side, rows: [row] });
    return row;
  }

  #keepRows(isKept: (row: ChatRow) => boolean): void {
    for (const group of this.groups) if (!group.rows.every(isKept)) group.rows = group.rows.filter(isKept);
    this.groups = this.groups.filter(({ rows }) => rows.length);
  }
}
