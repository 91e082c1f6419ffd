import { markRaw, reactive } from 'vue';

const PATIENCE = 100;

/** What shows that messages are on their way. */
export class ThreadLoaders {
  readonly state = reactive({
    /** over the empty list */
    isList: false,
    /** below the messages that are there */
    isSmall: false,
    /** The other side's bubble: an answer is coming. */
    isTyping: false,
  });
  #wait?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly hasMessages: () => boolean,
    private readonly scrollToEnd: () => void,
  ) {
    markRaw(this);
  }

  show(isAnswer: boolean): void {
    clearTimeout(this.#wait);
    if (isAnswer) this.#start('isTyping');
    else if (this.hasMessages()) this.#wait = setTimeout(() => this.#start('isSmall'), PATIENCE);
    else this.state.isList = true;
  }

  hide(): void {
    clearTimeout(this.#wait);
    Object.assign(this.state, { isList: false, isSmall: false, isTyping: false });
  }

  #start(loader: 'isSmall' | 'isTyping'): void {
    this.state[loader] = true;
    this.scrollToEnd();
  }
}
