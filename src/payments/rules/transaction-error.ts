import { texts } from '../../localization';

/** Returns the text for the reason why the bank has refused a card. */
export function transactionErrorText(key = ''): string {
  const errors: Record<string, string> = texts.transactionErrors;
  return Object.hasOwn(errors, key) ? errors[key]! : texts.transactionSystemError;
}
