import { markRaw, toRaw } from 'vue';
import { type DoctorRecord, personOf } from '../../doctors';
import type { ImageRecord } from '../../documents';
import { calendar } from '../../localization';
import type { Services } from '../../shell/services';
import { askScript } from '../../toolkit';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import type { SendEvent, ThreadExtension, ThreadPart } from '../model/thread-part';
import type { ThreadRecord } from '../model/thread-record';
import type { ThreadPartName } from '../thread-extensions';
import { ThreadViewModel } from './thread-view-model';

/** Codes of specialties that work with images which are too large for a phone. Patients can upload such images from a
 *  computer. */
const LARGE_IMAGE_SPECIALTIES = [6, 7, 43, 46, 25];

/** Visibility of the buttons beside the text box, for sending everything that isn't text. */
interface ThreadButtons {
  attachNewImage: boolean;
  attachExistingImage: boolean;
  desktopUploadButton: boolean;
  audioButton: boolean;
}

/** Parts that features add to the view model. Each feature extends this interface with `declare module`. */
// biome-ignore lint/suspicious/noEmptyInterface: features extend it
export interface ThreadParts {}

/** Conversation as the patient uses it. Every feature adds its own part. */
export interface PatientThreadViewModel extends ThreadParts {}

// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: features add their parts as members
export class PatientThreadViewModel extends ThreadViewModel {
  otherParticipant?: DoctorRecord;
  /** Cards and other components that features add to the conversation. */
  extensions: ThreadExtension[] = [];
  showDesktopUpload = false;
  /** A clinic's scripts can hide single buttons here, or set the whole object to `null`. */
  readonly buttons?: ThreadButtons | null = {
    attachNewImage: true,
    attachExistingImage: true,
    desktopUploadButton: false,
    audioButton: false,
  };
  backButtonVisible = true;
  #isAnnounced = false;
  #parts: ThreadPart[] = [];
  #start?: Promise<void>;
  #unfollow?: () => void;

  constructor(services: Services) {
    super(services);
    this.track(() => calendar.onChange(() => this.#renew()));
  }

  get otherProfilePic(): string {
    return this.otherParticipant?.profilePic ?? '';
  }

  get shouldShowPersonHeader(): boolean {
    return Boolean(this.thread?.doctorId && this.thread.isPrivateChat);
  }

  get doctorHospital(): string {
    return this.thread?.doctorParentHospitalName ?? '';
  }

  /** Returns whether the doctor's usual response time is shown. It is hidden if there are paid services, because each
   *  service has its own response time. */
  get shouldShowResponseTime(): boolean {
    const { paidServices } = this.services.user.customData as { paidServices?: unknown[] };
    const { isVemoraSupport, repliesWithinText } = this.otherParticipant ?? {};
    return Boolean(repliesWithinText) && !isVemoraSupport && !paidServices?.length;
  }

  /** Adds features such as voice messages to the conversation. If their code is loaded already, they are added before
   *  this function returns: the first messages are prepared right after that, and need the features. */
  initialize(): Promise<void> {
    this.#start ??= this.#loadParts();
    return this.#start;
  }

  get personId(): string | undefined {
    const { originalShare } = this.thread?.otherParticipant ?? {};
    return originalShare && personOf(originalShare, this.services);
  }

  override setThread(thread: ThreadRecord): void {
    super.setThread(thread);
    this.#unfollow?.();
    this.#unfollow = thread.validUntil ? calendar.at(thread.validUntil, () => this.#renew()) : undefined;
    this.otherParticipant = thread.otherParticipant;
    if (thread.originalShare.isSpecialistDeleted) {
      this.otherDeletedThread = true;
      this.redirectBtnVisible = false;
    }
    this.#tellParts((part) => part.onThread?.(thread));
    this.updateWriting();
    this.showDesktopUpload =
      this.allowNewMessage && LARGE_IMAGE_SPECIALTIES.some((code) => thread.otherParticipant.specialty?.includes(code));
    const controller = this.getMessageController();
    if (!this.#isAnnounced) {
      this.#isAnnounced = true;
      controller?.announceThread(this);
    }
    controller?.triggerMessagesEvent('threadDataBound', { threadViewModel: this, thread });
    if (this.buttons) this.buttons.desktopUploadButton = this.showDesktopUpload;
    this.trigger('threadLoaded', { thread });
  }

  onImagesAttached(images: ImageRecord[]): void {
    for (const part of this.#parts) part.onImagesAttached?.(images);
  }

  override onSend(event: SendEvent = {}): void {
    const send = (confirmed: SendEvent) => super.onSend(confirmed);
    if (!this.#parts.some((part) => part.holdSend?.(event, send))) send(event);
  }

  /** Returns true if a part must ask the user before the conversation is left. The part then calls `leave` if the user
   *  agrees. */
  holdLeaving(leave: () => void): boolean {
    return this.#parts.some((part) => part.holdLeaving?.(leave));
  }

  /** Returns whether leaving would lose something. Typed text counts only if the conversation was deleted, because it
   *  is otherwise stored as a draft. */
  hasUnsavedChanges(): boolean {
    return (this.isGone && this.hasDraft) || this.#parts.some((part) => part.hasUnsavedChanges?.());
  }

  get hasDraft(): boolean {
    return this.hasMessageText;
  }

  onRead(): void {
    this.#tellParts((part) => part.onRead?.());
  }

  /** Returns whether new messages are loaded immediately. */
  isFollowed(): boolean {
    return !document.hidden && (this.isInFront() || this.#parts.some((part) => part.followsMessages?.()));
  }

  override dispose(): void {
    this.#unfollow?.();
    for (const part of this.#parts) part.dispose?.();
    super.dispose();
  }

  override _prepareMessage(message: ThreadMessage, previous?: ThreadMessage): PreparedMessage {
    const card = super._prepareMessage(message, previous);
    this.#tellParts((part) => part.onCard?.(card));
    breakGroup(card);
    return card;
  }

  override _checkSkipMessage(message: ThreadMessage): boolean {
    return super._checkSkipMessage(message) || this.#someParts((part) => part.skip?.(message));
  }

  override _isWritingBlocked(): boolean {
    return this.#someParts((part) => part.blocksWriting?.());
  }

  override _onFirstLoadMessages(messages: ThreadMessage[]): void {
    this.#tellParts((part) => part.onFirstMessages?.(messages));
  }

  override _beforeNewMessagesReceived(messages: ThreadMessage[]): void {
    this.#tellParts((part) => part.beforeNew?.(messages));
    super._beforeNewMessagesReceived(messages);
  }

  override _afterNewMessagesReceived(cards: PreparedMessage[], messages: ThreadMessage[]): void {
    super._afterNewMessagesReceived(cards, messages);
    this.#tellParts((part) => part.afterNew?.(cards, messages));
  }

  /** Calls `tell` for each part in an error boundary, because a clinic's scripts can replace functions of the parts,
   *  and a message can have unexpected data. */
  #tellParts(tell: (part: ThreadPart) => void): void {
    this.#someParts((part) => void tell(part));
  }

  #someParts(ask: (part: ThreadPart) => boolean | undefined): boolean {
    return this.#parts.some((part) =>
      askScript(
        () => ask(part),
        () => false,
      ),
    );
  }

  async #loadParts(): Promise<void> {
    const { threadExtensions } = this.services;
    const extensions = threadExtensions.loaded ?? (await threadExtensions.load());
    const parts = extensions.flatMap(([name, { create }]): [ThreadPartName, ThreadPart][] =>
      create ? [[name, markRaw(create(this, this.services))]] : [],
    );
    // The parts are added without Vue's tracking, because the change of `extensions` below already updates the screen.
    for (const [, { members = {} }] of parts)
      Object.defineProperties(toRaw(this), Object.getOwnPropertyDescriptors(members));
    Object.assign(toRaw(this), Object.fromEntries(parts));
    if (this.buttons) this.buttons.audioButton = Boolean(this.isAudioAllowed);
    this.#parts = parts.map(([, part]) => part);
    // All conversations share this array, because `card-kind.ts` uses it as the key of a cache.
    this.extensions = threadExtensions.list;
    if (this.thread) this.setThread(this.thread);
  }

  /** Creates the conversation's record again from its share, because the old record is outdated: for example, an
   *  appointment has ended or a new day has begun. */
  #renew(): void {
    const thread = toRaw(this.thread);
    if (!thread) return;
    const { threadService } = this.messageService;
    const { unreadMessages } = thread;
    const renewed = { ...threadService.prepareThread(toRaw(thread.originalShare)), unreadMessages };
    this.setThread(renewed);
  }
}

/** Marks cards that aren't ordinary messages, such as calls and payments. They separate groups of bubbles. */
function breakGroup(card: PreparedMessage): void {
  const { originalMessage: message } = card;
  const standsAlone = [
    card.isSystemMessageCard,
    card.isPaymentRequest,
    card.botData,
    message.assistantMessage,
    message.callRequestStart,
    message.groupCallRequestStart,
    message.callRequestEnd,
    message.casePaymentRequest,
    message.requestSent,
    message.requestTaken,
    message.campaign,
  ].some(Boolean);
  if (standsAlone) card.noGroup = true;
  if (standsAlone || message.conclusion) card.breakingGroup = true;
}
