/** One event of the service, whichever way it came. */
export interface PushPayload {
  type: string;
  /** false: the user opened the application by tapping it */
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
  /** what the feature does with one that comes while the application is in front */
  process?(payload: PushPayload): void | Promise<void>;
  /** section that a tap on the notification opens */
  section?: string;
  /** A tap leads to what the user sees already: the section stays as it is. */
  isShown?(payload: PushPayload): boolean;
  /** Runs after a tap, once that section is open. */
  onTap?(payload: PushPayload): void | Promise<void>;
  /** Whether a browser tells of it while the page is hidden. */
  isAnnounced?(payload: PushPayload): boolean;
}

/** Each feature says what its types do: adding one changes no list here. */
export class PayloadTypes {
  readonly #handlers = new Map<string, PayloadHandler>();

  register(type: string, handler: PayloadHandler): void {
    this.#handlers.set(type, handler);
  }

  /** Nothing for a type that this version doesn't know. */
  get(type: string): PayloadHandler | undefined {
    return this.#handlers.get(type);
  }
}
