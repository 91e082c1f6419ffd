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

export interface PayloadHandler {
  /** what the feature does with it */
  process?(payload: PushPayload): void;
  /** section that a tap on the notification opens */
  section?: string;
}

/** Each feature says what its types do: adding one changes no list here. */
export interface PayloadTypes {
  register(type: string, handler: PayloadHandler): void;
}
