/** Event that the service sends to the user, as a push notification of the phone or the browser, or over the open
 *  connection of the page. The data is the same in each case. */
export interface PushPayload {
  type: string;
  /** false if the user has opened the application by tapping this notification */
  foreground?: boolean;
  shareId?: string;
  messageId?: string;
  acceptVideoCall?: boolean;
  appointmentReminder?: boolean;
  disableInAppPopup?: boolean;
  lastSeenMessageDate?: string;
  operation?: string;
  subscription?: object;
  paymentMethod?: object;
  _isWhiteNotification?: boolean;
}

export const isTapped = ({ foreground }: PushPayload): boolean => foreground === false;

interface PayloadHandler {
  /** handles a notification that the user hasn't tapped, once the application is running */
  process?(payload: PushPayload): void | Promise<void>;
  /** section that a tap on the notification opens */
  section?: string;
  /** Returns whether the user already sees what a tap would open. The section then stays as it is. */
  isShown?(payload: PushPayload): boolean;
  /** Called after a tap, once the section is open. */
  onTap?(payload: PushPayload): void | Promise<void>;
  /** Returns whether a hidden page shows a notification about this event. */
  isAnnounced?(payload: PushPayload): boolean;
}

/** Registry of notification types: each feature adds the types that it handles. */
export class PayloadTypes {
  readonly #handlers = new Map<string, PayloadHandler>();

  register(type: string, handler: PayloadHandler): void {
    this.#handlers.set(type, handler);
  }

  /** Returns undefined for a type that this version doesn't know. */
  get(type: string): PayloadHandler | undefined {
    return this.#handlers.get(type);
  }
}
