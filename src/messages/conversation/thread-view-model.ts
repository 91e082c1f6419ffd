import { reactive, toRaw } from 'vue';
import type { ImageRecord } from '../../documents';
import { calendar, parseDate, texts } from '../../localization';
import type { Services } from '../../shell/services';
import { askScript, ViewModel } from '../../toolkit';
import type { MessageDataService } from '../data/message-data-service';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadRecord } from '../model/thread-record';
import { lastSeenCard, laterOf } from '../rules/last-seen';
import type { MessageData } from '../rules/new-message-body';
import { prepareCard } from '../rules/prepare-card';
import type { MessageController } from '../section/message-controller';
import { MessageDraftStore } from './message-draft-store';
import { type AppendResult, ThreadCards } from './thread-cards';
import type { ThreadEvents } from './thread-events';
import { ThreadLoaders } from './thread-loaders';

interface MessageChange {
  message: Pick<PreparedMessage, '_id'>;
  fields: (keyof ThreadMessage)[];
  originalMessage: ThreadMessage;
}

/** Open conversation: its cards in order, and the text that is being written. Other classes load and send the
 *  messages. */
export class ThreadViewModel extends ViewModel<ThreadEvents> {
  thread?: ThreadRecord;
  threadMessages: PreparedMessage[] = [];
  /** True after the first messages were loaded. */
  threadLoaded = false;
  /** True if the service may have older messages. */
  hasHistory = false;
  isLoadingHistory = false;

  otherName = '';
  otherInitials = '';
  patientInitials = '';
  patientName = '';
  allowNewMessage = true;
  otherDeletedThread = false;
  /** True if the conversation was deleted on the service. */
  isGone = false;
  redirectBtnVisible = false;
  chatParticipantsInfoVisible = true;

  messageText = '';
  /** Number of messages that are being sent. */
  sends = 0;
  internetConnected = true;
  readonly loaders = new ThreadLoaders(
    () => this.threadMessages.length > 0,
    () => this.scrollToEnd(),
  );

  /** True if the user is at the end of the list. The list then scrolls down when new messages arrive. */
  scrolledToBottom = true;
  newMessageBalloonVisible = false;
  /** Id of the card with the mark "Seen". */
  currentLastSeenId?: string;
  messageService!: MessageDataService;
  saveMessageDraft?: MessageDraftStore;
  /** Date of the newest message that was loaded from the service, or null. */
  readUntil: Date | null = null;
  /** True if messages may have arrived while the user couldn't see the conversation. */
  isBehind = false;
  /** Text that was sent last. The user may have changed the text box since then. */
  #sentText = '';
  /** Stored draft that was in the text box when the conversation opened. It may already have been sent before the page
   *  was reloaded. */
  #draft = '';
  #rest: ThreadMessage[] = [];
  /** Ids of the messages that came with the first loading of the conversation, and of those that have arrived since.
   *  Older messages, which `loadHistory` loads, aren't included. Messages that aren't shown, because
   *  `_checkSkipMessage` skips them, are included. */
  readonly #received = new Set<string>();
  #controller?: MessageController;
  #isClosed = false;
  readonly #cards = new ThreadCards({
    // A clinic's scripts can replace `_prepareMessage`. If their function fails or returns nothing, the original one is
    // called.
    prepare: (...message) =>
      askScript(() => this._prepareMessage(...message)) ??
      (Object.getPrototypeOf(this) as this)._prepareMessage.call(this, ...message),
    skip: (message) => this._checkSkipMessage(message),
  });

  constructor(protected readonly services: Services) {
    super();
    this.track(() =>
      calendar.onChange(() => {
        this.threadMessages = this.#cards.renew(this.threadMessages);
      }),
    );
  }

  /** Returns false after the conversation was closed. */
  isInitialized(): boolean {
    return !this.#isClosed;
  }

  get isSending(): boolean {
    return this.sends > 0;
  }

  getOtherName(): string {
    return this.otherName;
  }

  get hasMessageText(): boolean {
    return this.messageText.trim() !== '';
  }

  get otherDeletedThreadText(): string {
    if (this.thread?.isRemoved) return texts.removedFromGroup;
    return this.redirectBtnVisible ? texts.noConversationMessageDischargeReason : texts.noConversationMessage;
  }

  /** The header is above the first message, so it is hidden as long as older messages can be loaded. */
  get isHeaderVisible(): boolean {
    return this.threadLoaded && !this.hasHistory && this.chatParticipantsInfoVisible;
  }

  setMessageService(service: MessageDataService): void {
    this.messageService = service;
  }

  setMessageController(controller: MessageController): void {
    this.#controller = controller;
  }

  getMessageController(): MessageController {
    return this.#controller!;
  }

  /** Updates the view model from the conversation's record. Called at first, and again for each newer record. */
  setThread(thread: ThreadRecord): void {
    const { originalShare, otherParticipant } = thread;
    const seenBefore = this.thread?.originalShare.lastSeenMessageDate;
    originalShare.lastSeenMessageDate = laterOf(originalShare.lastSeenMessageDate, seenBefore);
    this.thread = thread;
    this.otherName = thread.otherName;
    this.otherInitials = thread.otherInitials;
    this.patientInitials = thread.patientInitials;
    this.patientName = thread.patientName;
    this.otherDeletedThread = otherParticipant.isRejected || Boolean(thread.isRemoved);
    this.redirectBtnVisible = otherParticipant.isRejected && this.#hasBookingData();
    this.chatParticipantsInfoVisible = !thread.groupChatDetails?.settings?.withoutChatParticipantsInfo;
    this.updateWriting();
    if (thread.shareId && !this.saveMessageDraft) this.#startDraft(thread.shareId);
    this._updateLastSeenMessage();
  }

  /** Decides whether the text box is shown. */
  updateWriting(): void {
    this.allowNewMessage = Boolean(this.thread?.allowNewMessage) && !this._isWritingBlocked();
  }

  setInternetConnected(isConnected: boolean): void {
    this.internetConnected = isConnected;
  }

  hasMessages(): boolean {
    return this.threadMessages.length > 0;
  }

  /** Returns whether the given messages go back further than the shown ones. Also returns true if nothing is shown
   *  yet. */
  checkAllRead([first]: ThreadMessage[]): boolean {
    const [oldest] = this.threadMessages;
    return !oldest || Boolean(first && parseDate(first.date)! < oldest.originalDate);
  }

  showLoadingMessages({ inlineLoader = false } = {}): void {
    this.loaders.show(inlineLoader);
  }

  hideLoadingMessages(): void {
    this.loaders.hide();
  }

  /** Shows the newest `atOnce` messages, and keeps the older ones for `loadRest`. */
  loadMessages(messages: ThreadMessage[] = [], { atOnce = Infinity } = {}): AppendResult | undefined {
    const first = [...messages];
    for (const { _id } of messages) this.#received.add(_id);
    this._onFirstLoadMessages(first);
    this.hasHistory ||= messages.length >= this.messageService.readingLimit;
    const result = this.#insert(first.splice(-atOnce));
    this.#rest = first;
    this.threadLoaded = true;
    this.scrollToEnd();
    return result;
  }

  loadRest(): void {
    this.#insert(this.#rest.splice(0));
  }

  /** Adds new messages and returns their cards. Messages that an earlier request has already loaded are left out. */
  appendMessages(read: ThreadMessage[]): PreparedMessage[] {
    const messages = read.filter(({ _id }) => !this.#received.has(_id));
    if (!messages.length) return [];
    for (const { _id } of messages) this.#received.add(_id);
    if (this.threadLoaded) this._beforeNewMessagesReceived(messages);
    const appended = this.#insert(messages)?.appended ?? [];
    // If the response to a sent message was lost, the text stays in the text box, although the service has stored the
    // message. When that message arrives here, the text is removed from the text box, so that the user doesn't send it
    // twice.
    const wasSent = [this.#sentText, this.#draft].includes(this.messageText);
    for (const { isMine, text } of appended)
      if (isMine && wasSent && text === this.messageText.trim()) this.#forgetText(text);
    if (this.threadLoaded) this._afterNewMessagesReceived(appended, messages);
    const answers = appended.filter(({ isTheirs }) => isTheirs);
    if (answers.length) this.trigger('newMessages', { cards: answers });
    if (answers.length && !(this.scrolledToBottom && this.isInFront())) this.newMessageBalloonVisible = true;
    this.scrollToEnd();
    return appended;
  }

  /** Loads one more page of older messages. `PlaceKeeper` keeps the reading position on the screen. */
  async loadHistory(): Promise<void> {
    const oldest = this.threadMessages.find(({ originalMessage }) => !originalMessage.requestSent);
    if (!oldest || this.isLoadingHistory) return;
    this.isLoadingHistory = true;
    const messages = await this.messageService.readOldMessages(oldest.originalMessage);
    this.isLoadingHistory = false;
    if (!messages) return;
    this.#insert(messages);
    this.hasHistory = messages.length >= this.messageService.readingLimit;
  }

  /** Adds a message that the service has stored. `sent` is its text as it was typed. */
  newMessageSaved(message: ThreadMessage, sent = message.message ?? ''): void {
    const text = sent.trim();
    // The message may have arrived with newly loaded messages, before the reply to the request that sent it. The text
    // box was emptied then, so the same text in it has been typed again and must stay.
    const inBox = this.#received.has(message._id) ? '' : this.messageText;
    // Compares `inBox` as well, because a clinic's script can send the text without setting `#sentText`.
    if (text && [this.#sentText.trim(), inBox.trim()].includes(text)) this.#forgetText(text);
    this.#insert([message]);
    this.scrolledToBottom = true;
    this.scrollToEnd();
  }

  /** Redraws a card. If `message` is given, it is the card's new content. */
  _refreshMessageUI(card: Pick<PreparedMessage, '_id'> | undefined, message?: ThreadMessage): void {
    if (card) this.threadMessages = this.#cards.replace(this.threadMessages, card, message);
  }

  /** Stores the changed `fields` of a message, and updates its card. */
  updateThreadMessage({ fields, message, originalMessage }: MessageChange): void {
    if (!fields.length) return;
    const update = Object.fromEntries(fields.map((field) => [field, originalMessage[field]]));
    const changed = this.messageService.updateCachedMessage(originalMessage, update);
    this._refreshMessageUI(message, changed ?? originalMessage);
    this.scrolledToBottom = true;
    this.scrollToEnd();
  }

  /** Removes a card from the conversation on the screen. Callers use this only for messages that the service hasn't
   *  stored, so nothing has to be deleted there. */
  _removeMessage(card: Pick<PreparedMessage, '_id'>): void {
    this.threadMessages = this.#cards.remove(this.threadMessages, card);
  }

  _updateLatestSeenMessageDate(date: string): void {
    const share = this.thread?.originalShare;
    if (share) share.lastSeenMessageDate = laterOf(share.lastSeenMessageDate, date);
  }

  _updateLastSeenMessage(): void {
    const cards = toRaw(this.threadMessages);
    const seen = lastSeenCard(cards, this.thread?.originalShare.lastSeenMessageDate);
    if (!seen || (seen.isSeen && seen._id === this.currentLastSeenId)) return;
    for (const card of cards) if (card.isSeen) reactive(card).isSeen = false;
    reactive(seen).isSeen = true;
    this.currentLastSeenId = seen._id;
  }

  onTextChanged(): void {
    if (this.messageText) this.saveMessageDraft?.starSaving();
  }

  setMessage(text: string): void {
    this.messageText = text;
  }

  /** Sends the text, which stays in the text box until the service has stored the message. */
  onSend({ isUrgent }: { isUrgent?: boolean } = {}): void {
    if (this.isSending) return;
    this.#sentText = this.messageText;
    this.trigger('newMessageSend', {
      messageText: this.messageText.trim(),
      otherParticipant: this.thread!.otherParticipant,
      isDraft: this.messageText === this.#draft,
      form: this,
      ...(isUrgent && { isUrgent }),
    });
  }

  onOtherParticipantInfo(): void {
    if (!this.chatParticipantsInfoVisible) return;
    this.trigger('otherParticipantInfo', { otherParticipant: this.thread!.otherParticipant });
  }

  onImageClick(click: { dataItem: ImageRecord; vemoraImgAction?: string; preventDefault(): void }): void {
    click.preventDefault();
    const { dataItem: image, vemoraImgAction: action } = click;
    if (!image._id) return;
    if (action === 'signDocument') this.trigger('signDocumentEvent', { image });
    else if (action === 'reviewDocument') this.trigger('reviewDocumentEvent', { image });
    else this.trigger('openImage', { image });
  }

  /** Also called by scripts of clinics. Resolves with false if an error message was shown. */
  async sendThreadMessage(message: Omit<MessageData, 'otherParticipant'>): Promise<boolean> {
    const data: ThreadEvents['newMessageSend'] = {
      ...message,
      otherParticipant: this.thread!.otherParticipant,
      allowEmptyText: true,
    };
    this.trigger('newMessageSend', data);
    return Boolean(await data.sending);
  }

  newMessageBalloonClick(): void {
    this.scrolledToBottom = true;
    this.newMessageBalloonVisible = false;
    this.scrollToEnd();
  }

  onViewShown(): void {
    this.saveMessageDraft?.starSaving();
    this.trigger('viewShown', {});
  }

  scrollToEnd(): void {
    this.trigger('scrollMessages', {});
  }

  isInFront(): boolean {
    return toRaw(this.services.viewService.getCurrentViewModel()) === toRaw(this);
  }

  override dispose(): void {
    this.#isClosed = true;
    this.saveMessageDraft?.close();
    this.loaders.hide();
    super.dispose();
  }

  _prepareMessage(message: ThreadMessage, previous?: ThreadMessage): PreparedMessage {
    const card = prepareCard(message, previous, toRaw(this.thread!), this.services.user.id);
    card.isSeen = card._id === this.currentLastSeenId;
    return card;
  }

  /** Returns true for messages that only the application needs, not the user. */
  _checkSkipMessage({ systemMessageType }: ThreadMessage): boolean {
    return systemMessageType === 'recordingsReady';
  }

  _isWritingBlocked(): boolean {
    return false;
  }

  _onFirstLoadMessages(_messages: ThreadMessage[]): void {}

  _beforeNewMessagesReceived(newMessages: ThreadMessage[]): void {
    this.#controller?.triggerMessagesEvent('beforeNewMessagesReceived', { newMessages });
  }

  _afterNewMessagesReceived(appendedMessages: PreparedMessage[], _messages: ThreadMessage[]): void {
    this.#controller?.triggerMessagesEvent('afterNewMessagesReceived', { appendedMessages });
  }

  #insert(messages: ThreadMessage[]): AppendResult | undefined {
    if (!messages.length) return;
    const { list, result } = this.#cards.insert(this.threadMessages, messages);
    this.threadMessages = list;
    this._updateLastSeenMessage();
    return result;
  }

  /** Removes the sent text from the text box, and keeps what was written after it. */
  #forgetText(sent: string): void {
    this.#sentText = '';
    this.#draft = '';
    const text = this.messageText.trimStart();
    const rest = text.slice(sent.length);
    // "Yes" isn't removed from "Yesterday".
    if (text.startsWith(sent) && /^(\s|$)/.test(rest)) this.setMessage(rest.trimStart());
    if (this.messageText) this.saveMessageDraft?.save();
    else this.saveMessageDraft?.clearMessageDraft();
  }

  #startDraft(key: string): void {
    this.saveMessageDraft = new MessageDraftStore(this.services, { key });
    this.saveMessageDraft.initViewModel(this);
    this.#draft = this.messageText;
    this.saveMessageDraft.starSaving();
  }

  #hasBookingData(): boolean {
    const { profileOrdavioData } = this.services.user.customData as { profileOrdavioData?: unknown[] | object };
    return Object.keys(profileOrdavioData ?? {}).length > 0;
  }
}
