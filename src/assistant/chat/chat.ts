import { type Component, markRaw } from 'vue';
import { ObservableObject } from '../../toolkit';

/** Component in the conversation, with its props. */
interface ChatElement {
  component: Component;
  props: object;
}

/** Bubble with a text, or a card. */
export interface ChatRow {
  key: number;
  /** Index of the question that the row belongs to. The row is removed together with that
   *  question. Rows without an index stay. */
  questionIndex?: number;
  text?: string;
  card?: ChatElement;
}

/** Bubbles or cards that follow each other on the same side. */
export interface ChatGroup {
  key: number;
  side: 'bot' | 'client' | 'card';
  rows: ChatRow[];
}

/** Control with which the user answers. */
export interface ChatWidget extends ChatElement {
  key: number;
  questionIndex: number;
}

/** Reason with which the promise of the current question rejects when the user takes back the previous answer. */
const GOING_BACK = { isGoingBack: true } as const;
export const isGoingBack = (reason: unknown): boolean =>
  Boolean((reason as Partial<typeof GOING_BACK> | undefined)?.isGoingBack);

interface Closure {
  resolve(value: unknown): void;
  reject(reason: unknown): void;
}

const never = () => new Promise<never>(() => {});

/** Conversation between a bot and the user. */
export class Chat extends ObservableObject<{ scroll: object }> {
  /** True if the user can take back the last answer. */
  allowUndo = false;
  /** Index of the current question. New rows belong to it. */
  questionIndex = 0;
  groups: ChatGroup[] = [];
  isTyping = false;
  widget?: ChatWidget;
  /** True if the text box is visible. It stays visible between questions that are answered in writing. */
  isWriting = false;
  text = '';
  /** True while the chat is waiting for an answer. */
  isWaiting = false;
  #closure?: Closure;
  #key = 0;
  #run = 0;

  setQuestionIndex(index: number): void {
    this.questionIndex = index;
  }

  /** Stops the code that waits for an answer. The messages stay, because the
   *  user may see them while the view closes. */
  endRun(): void {
    this.#run++;
    // Drops the current question, because the patient can still answer it while the view closes.
    this.#takeClosure();
  }

  clearChat(): void {
    this.endRun();
    this.groups = [];
    this.isTyping = false;
    this.removeAnswerArea();
  }

  /** Shows that the bot is typing until `content` is available and `delay` (in milliseconds) has passed. */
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

  /** Removes the bubbles with this text, which is no longer true. */
  withdraw(text: string): void {
    this.#keepRows((row) => row.text !== text);
  }

  /** Adds a card that belongs to no question, so it stays when answers are taken
   *  back. Returns a function that removes it. */
  showCard(component: Component, props: object = {}): () => void {
    const { key } = this.#add('card', { card: markRaw({ component, props }) });
    return () => this.#keepRows((row) => row.key !== key);
  }

  /** Shows a control below the messages. Resolves with the value of its event "answer". */
  ask<Answer>(component: Component, props: object = {}): Promise<Answer> {
    this.removeAnswerArea();
    const { questionIndex } = this;
    this.widget = markRaw({ component, props, questionIndex, key: ++this.#key });
    return this.updateCurrentClosure();
  }

  /** Starts waiting for the next answer, and resolves with it. */
  updateCurrentClosure<Answer>(): Promise<Answer> {
    this.isWaiting = true;
    return new Promise((resolve, reject) => {
      this.#closure = { resolve: resolve as Closure['resolve'], reject };
    });
  }

  answer(value?: unknown): void {
    const closure = this.#takeClosure();
    this.widget = undefined;
    closure?.resolve(value);
  }

  /** Takes back the last answer, by rejecting the current question. Does nothing while no question is open. */
  onUndo(): void {
    this.#takeClosure()?.reject(GOING_BACK);
  }

  /** Goes back by one question: removes the question with this index, and also the previous question with its answer,
   *  because the chat then asks the previous question again. */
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
