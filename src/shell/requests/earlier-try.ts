import { texts } from '../../localization';
import type { Services } from '../services';
import { RequestError } from './request-error';

/** Error for a record that was sent before, without a reply. The service has the record with the entries of that
 *  earlier attempt, and these can't be changed any more. */
export class EarlierTry extends RequestError {
  constructor(readonly record: unknown) {
    super(texts.earlierTryArrived, 409);
  }
}

/** Shows the message of an `EarlierTry`, then goes on with the record that the service has. */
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
