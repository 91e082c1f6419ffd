import { texts } from '../../localization';
import type { Services } from '../services';
import { RequestError } from './request-error';

/** Error: the service already has the record from an earlier attempt, and not everything that the user has changed
 *  since then could be added to it. */
export class EarlierTry extends RequestError {
  constructor(readonly record: unknown) {
    super(texts.earlierTryArrived, 409);
  }
}

/** Resolves with the result of `sending`. If `sending` rejects with an `EarlierTry`, shows its message and resolves
 *  with the record that the service has. */
export async function takeEarlierTry<Result>(
  sending: Promise<Result>,
  { dialogs }: Pick<Services, 'dialogs'>,
): Promise<Result> {
  try {
    return await sending;
  } catch (error) {
    if (!(error instanceof EarlierTry)) throw error;
    await dialogs.showMessage(error);
    return error.record as Result;
  }
}
