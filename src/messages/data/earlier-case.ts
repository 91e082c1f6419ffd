import { texts } from '../../localization';
import { RequestError } from '../../shell/requests/request-error';
import type { ThreadMessage } from '../model/thread-message';

/** A case whose answer was lost has arrived, and says what was entered by then. It can't be corrected, and nobody is to pay for
 *  a second one. */
export class EarlierCase extends RequestError {
  constructor(readonly arrived: ThreadMessage) {
    super(texts.caseArrived, 409);
  }
}
