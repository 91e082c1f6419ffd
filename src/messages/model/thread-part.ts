import type { Component } from 'vue';
import type { ImageRecord } from '../../documents';
import type { Services } from '../../shell/services';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { PreparedMessage } from './prepared-message';
import type { ThreadMessage } from './thread-message';
import type { ThreadRecord } from './thread-record';

/** A press on "Send". Scripts of editions may say that the message is urgent. */
export interface SendEvent {
  isUrgent?: boolean;
  preventDefault?(): void;
}

/** What one feature does in one open conversation. A part is kept raw: what its components show is a field of the view
 *  model, of a card, or a `reactive` record of its own. */
export interface ThreadPart {
  /** The conversation's record is there, or a fresher one. */
  onThread?(thread: ThreadRecord): void;
  /** Adds its fields to a card that is being made. */
  onCard?(card: PreparedMessage): void;
  /** May put messages of the device's own among the first ones. */
  onFirstMessages?(messages: ThreadMessage[]): void;
  /** Such a message never becomes a card. */
  skip?(message: ThreadMessage): boolean;
  beforeNew?(messages: ThreadMessage[]): void;
  afterNew?(cards: PreparedMessage[], messages: ThreadMessage[]): void;
  /** True: new messages matter though the conversation is covered. Otherwise nobody would see them, and they wait. */
  followsMessages?(): boolean;
  /** The conversation is up to date with the service. */
  onRead?(): void;
  /** Nobody can write as long as one part says so. */
  blocksWriting?(): boolean;
  /** The user has sent documents from the conversation. */
  onImagesAttached?(images: ImageRecord[]): void;
  /** True: it asks the user first, and `send` goes on. */
  holdSend?(event: SendEvent, send: (event: SendEvent) => void): boolean;
  /** True: leaving would lose something. It asks the user first, and `leave` goes on. */
  holdLeaving?(leave: () => void): boolean;
  /** Something was typed that leaving would lose. The shell asks. */
  hasUnsavedChanges?(): boolean;
  /** functions that templates of editions call on the view model */
  members?: object;
  /** Ends what listens, ticks or holds media. */
  dispose?(): void;
}

/** Gets the conversation as `thread`, and `card` where it belongs to one. */
export type ThreadComponent = Component;

/** One kind of message, and the component that draws it. */
export interface CardKind {
  /** values of `messageTemplateId` that it answers to */
  templates?: string[];
  /** for cards without a template */
  fits?(card: PreparedMessage): boolean;
  /** stands below the message, which is drawn as usual */
  isAddition?: boolean;
  component: ThreadComponent;
}

/** Where a component of a feature stands in the conversation: in its bar, over the messages, before the first, after the
 *  last, above the text box, or among the buttons in it. Windows lie over it all when they are open. */
export type ThreadPlace = 'bar' | 'over' | 'before' | 'after' | 'bottom' | 'buttons' | 'windows';

/** What a feature brings to all conversations. */
export interface ThreadExtension {
  create?(viewModel: PatientThreadViewModel, services: Services): ThreadPart;
  cards?: CardKind[];
  blocks?: { place: ThreadPlace; component: ThreadComponent }[];
}
