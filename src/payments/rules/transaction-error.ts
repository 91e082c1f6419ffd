import { texts } from '../../localization';

/** What the bank says about a card that it refused. */
export function transactionErrorText(key = ''): string {
  const errors: Record<string, string> = texts.transactionErrors;
  return Object.hasOwn(errors, key) ? errors[key]! : texts.transactionSystemError;
}
