import type { Component } from 'vue';
import type { ImageRecord } from '../../documents';
import type { Services } from '../../shell/services';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { PreparedMessage } from './prepared-message';
import type { ThreadMessage } from './thread-message';
import type { ThreadRecord } from './thread-record';

/** Press on "Send". A clinic's scripts can mark the message as urgent. */
export interface SendEvent {
  isUrgent?: boolean;
  preventDefault?(): void;
}

/** One feature's part of an open conversation. The part isn't reactive, so changed fields don't redraw components. */
export interface ThreadPart {
  /** Called when the conversation's record was loaded or updated. */
  onThread?(thread: ThreadRecord): void;
  /** Adds the feature's fields to a new card. */
  onCard?(card: PreparedMessage): void;
  /** Called before the first cards are created. The part can add messages to the array `messages`, for example a notice
   *  that exists only on this device. */
  onFirstMessages?(messages: ThreadMessage[]): void;
  /** Returns true for messages that aren't shown. */
  skip?(message: ThreadMessage): boolean;
  beforeNew?(messages: ThreadMessage[]): void;
  afterNew?(cards: PreparedMessage[], messages: ThreadMessage[]): void;
  /** Returns true if new messages must be loaded even though another view covers the conversation, for example during a
   *  call. */
  followsMessages?(): boolean;
  /** Called each time the conversation has received all new messages from the service. */
  onRead?(): void;
  /** Returns true if the patient can't write at the moment. */
  blocksWriting?(): boolean;
  /** Called after the user has sent documents from the conversation. `images` can also contain files that aren't
   *  pictures, because every document is stored as an `ImageRecord`. */
  onImagesAttached?(images: ImageRecord[]): void;
  /** Returns true if the user must first confirm the message. The part then asks the user, and calls `send` if they
   *  agree. */
  holdSend?(event: SendEvent, send: (event: SendEvent) => void): boolean;
  /** Returns true if the part itself must ask the user before the conversation is left. The part then calls `leave` if
   *  the user agrees. */
  holdLeaving?(leave: () => void): boolean;
  /** Returns true if leaving the conversation would lose something that was typed. The application then asks the user,
   *  so the part needn't ask. */
  hasUnsavedChanges?(): boolean;
  /** Functions that are added to the view model, because a clinic's templates call them there. */
  members?: object;
  /** Removes listeners and timers, and releases media. */
  dispose?(): void;
}

/** Component in a conversation. It gets the conversation as the property `thread`. If it draws a message, it also gets
 *  the property `card`. */
export type ThreadComponent = Component;

/** Component that draws one kind of message. */
export interface CardKind {
  /** Values of `messageTemplateId` for which the component is used. */
  templates?: string[];
  /** Returns whether the component can draw the card. Called if no component has the card's template in `templates`,
   *  and always for components with `isAddition`. */
  fits?(card: PreparedMessage): boolean;
  /** True if the component is shown below the message's usual card, and doesn't replace that card. */
  isAddition?: boolean;
  component: ThreadComponent;
}

/** Places in a conversation, from top to bottom. Only `before` and `after` scroll with the messages. */
export type ThreadPlace = 'bar' | 'over' | 'before' | 'after' | 'bottom' | 'buttons' | 'windows';

/** Everything that one feature adds to conversations. */
export interface ThreadExtension {
  create?(viewModel: PatientThreadViewModel, services: Services): ThreadPart;
  cards?: CardKind[];
  blocks?: { place: ThreadPlace; component: ThreadComponent }[];
}
