export interface ConfirmOptions {
  message: string;
  /** two labels separated by a comma, the confirming one first */
  confirmButtons?: string;
  title?: string;
  modalClass?: string;
}

/** Everything that the page says or asks, one at a time. */
export interface Dialogs {
  /** Takes a text or any error. Resolves when it was closed; after the session-expired text the sign-in page opens. */
  showMessage(message: unknown, callback?: () => void, options?: { title?: string }): Promise<void> | undefined;
  showConfirm(message: string): Promise<boolean>;
  showConfirmWithOptions(options: ConfirmOptions): Promise<boolean>;
  /** Says so and answers true when there is no connection. */
  checkForOffline(callback?: () => void): boolean;
}

/** Short notices that slide in from the top. */
export interface PopupService {
  show(popup: { title: string; text: string; onClick?: () => void }): void;
}

/** Overlays that appear only when an operation is slow. */
export interface LoadingTool {
  guardSlowSave<Value>(work: Promise<Value>, label?: string): Promise<Value>;
  guardSlowDelete<Value>(work: Promise<Value>): Promise<Value>;
}
