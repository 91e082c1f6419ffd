import { texts } from '../../localization';
import type { Services } from '../services';
import { RequestError } from './request-error';

/** A record whose answer was lost has arrived, and doesn't say all that the patient means by now: the service can't change that
 *  in it. */
export class EarlierTry extends RequestError {
  constructor(readonly record: unknown) {
    super(texts.earlierTryArrived, 409);
  }
}

/** Goes on with such a record once the patient has read that. */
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
