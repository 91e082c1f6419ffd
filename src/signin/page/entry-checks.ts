/** Checks of what is typed. Each says itself what is wrong. */
export interface EntryChecks {
  validateEmail(text: string): boolean;
  validatePassword(text: string): Promise<boolean>;
}
