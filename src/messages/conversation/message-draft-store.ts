import { markRaw, toRaw } from 'vue';
import type { Services } from '../../shell/services';
import { ownedKeys } from '../../shell/storage/keys';

interface TextBox {
  messageText: string;
  setMessage(text: string): void;
}

type Needs = Pick<Services, 'storageService' | 'viewService'>;

const SAVE_EVERY = 500;

/** Stores the text while it is being typed, so that it survives a reload. */
export class MessageDraftStore {
  viewModel?: TextBox;
  /** Text that was read or saved last. */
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

  /** Connects a text box to its draft, and fills the box with the text that was saved there. `key` tells which draft:
   *  in a conversation, it is the conversation's id; for a new message, it stands for the person whom the message is
   *  about. */
  initViewModel(viewModel: TextBox, key = this.#key): void {
    this.close();
    this.#key = key;
    this.viewModel = viewModel;
    const text = this.#draft.read();
    this.#saved = text ?? '';
    if (text) viewModel.setMessage(text);
  }

  /** Starts a timer that saves the text at short intervals. The timer stops when another view covers the text box. */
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
    // An unchanged text isn't saved, because another window may have stored a newer draft.
    if (messageText === this.#saved) return;
    this.#saved = messageText;
    if (messageText) this.#draft.write(messageText);
    else this.#draft.remove();
  }

  /** Deletes the draft, unless another window has changed it. */
  clearMessageDraft(): void {
    this.#stop();
    if (this.#draft.read() === this.#saved) this.#draft.remove();
    this.#saved = '';
  }

  /** Deletes the draft after the text was sent or discarded. Nothing more is saved until `initViewModel` is called for
   *  the next form. */
  forget(): void {
    this.clearMessageDraft();
    // The text is still in the text box until the form closes. It would otherwise be saved as a draft again.
    this.viewModel = undefined;
  }

  /** Saves changes since the last interval, and stops the timer. */
  close(): void {
    if (this.#timer) this.save();
    this.#stop();
  }

  /** Saves the text before a reload, because the next interval would come too late. */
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

/** Deletes the draft of a message that has arrived, unless the patient has changed the text since. */
export function forgetSent(text: string, shareId: string, { storageService }: Pick<Services, 'storageService'>): void {
  const draft = storageService.own(ownedKeys.messageDraft, `_${shareId}`);
  if (draft.read()?.trim() === text.trim()) draft.remove();
}
