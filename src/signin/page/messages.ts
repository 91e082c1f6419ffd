/** Everything that the page says to the user. */
export interface Messages {
  /** Replaces a message that is still shown. */
  showMessage(text: string, title?: string): void;
  /** Takes whatever a flow failed with: says it in one text, or nothing for a step that the user cancelled. Reports
   *  what nobody expected. */
  showError(error: unknown): void;
}
