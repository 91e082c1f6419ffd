import { markRaw, reactive } from 'vue';

const PATIENCE = 100;

/** Loading indicators of a conversation. */
export class ThreadLoaders {
  readonly state = reactive({
    /** Spinner that is shown while the list is still empty. */
    isList: false,
    /** Small spinner below the messages. */
    isSmall: false,
    /** Bubble with animated dots: a new message of the other side is being loaded. */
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
