import { markRaw, toRaw } from 'vue';
import type { Services } from '../../shell/services';
import { ownedKeys } from '../../shell/storage/keys';

interface TextBox {
  messageText: string;
  setMessage(text: string): void;
}

type Needs = Pick<Services, 'storageService' | 'viewService'>;

const SAVE_EVERY = 500;

/** Keeps the text being typed, also over a reload. Each conversation has its own store; new messages share
 *  one, with a text for each person whom they are about. */
export class MessageDraftStore {
  viewModel?: TextBox;
  /** Another window may write here as well: what nobody has changed isn't saved again. */
  #saved = '';
  #timer?: ReturnType<typeof setInterval>;
  #key: string;

  constructor(
    private readonly services: Needs,
    { key = '' }: { key?: string } = {},
  ) {
    markRaw(this);
    this.#key = key;
  }

  get localStorageKey(): string {
    return ownedKeys.messageDraft.name + this.#part;
  }

  initViewModel(viewModel: TextBox, key = this.#key): void {
    this.close();
    this.#key = key;
    this.viewModel = viewModel;
    const text = this.#draft.read();
    this.#saved = text ?? '';
    if (text) viewModel.setMessage(text);
  }

  /** Saves as long as the text box is in front. */
  starSaving(): void {
    if (this.#timer) return;
    addEventListener('pagehide', this.#saveAtEnd);
    this.#timer = setInterval(() => {
      this.save();
      if (!this.#isInFront()) this.#stop();
    }, SAVE_EVERY);
  }

  save(): void {
    const { messageText = '' } = this.viewModel ?? {};
    if (messageText === this.#saved) return;
    this.#saved = messageText;
    if (messageText) this.#draft.write(messageText);
    else this.#draft.remove();
  }

  /** What another window has written since stays. */
  clearMessageDraft(): void {
    this.#stop();
    if (this.#draft.read() === this.#saved) this.#draft.remove();
    this.#saved = '';
  }

  /** The text was sent, and its box is about to go. */
  forget(): void {
    this.clearMessageDraft();
    this.viewModel = undefined;
  }

  /** The last half second counts as well. */
  close(): void {
    if (this.#timer) this.save();
    this.#stop();
  }

  /** A reload can come within half a second. */
  readonly #saveAtEnd = () => this.save();

  #stop(): void {
    removeEventListener('pagehide', this.#saveAtEnd);
    clearInterval(this.#timer);
    this.#timer = undefined;
  }

  #isInFront(): boolean {
    const { viewService } = this.services;
    return Boolean(this.viewModel) && toRaw(viewService.getCurrentViewModel()) === toRaw(this.viewModel);
  }

  get #part(): string {
    return this.#key && `_${this.#key}`;
  }

  get #draft() {
    return this.services.storageService.own(ownedKeys.messageDraft, this.#part);
  }
}

/** It has arrived, and its conversation may have been left. A longer text stays whole: "No pain since then" isn't what follows
 *  a "No". */
export function forgetSent(text: string, shareId: string, { storageService }: Pick<Services, 'storageService'>): void {
  const draft = storageService.own(ownedKeys.messageDraft, `_${shareId}`);
  if (draft.read()?.trim() === text.trim()) draft.remove();
}
