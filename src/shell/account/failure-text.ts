import { texts } from '../../localization';

/** What the settings say of a failed request: try again later. Only whoever has to sign in again is told so, and the
 *  dialog leads there. */
export const failureText = (error: unknown): string =>
  String(error) === texts.sessionExpiredError ? texts.sessionExpiredError : texts.offlineModeMessage;
