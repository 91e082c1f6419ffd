import { onErrorCaptured } from 'vue';
import { isPress } from '../../../toolkit/is-press';

/** Calls `fail` if the markup or code of a care protocol can't be drawn. Doesn't call it for an error in an event
 *  handler, because the protocol stays usable after it. Vue passes such an error on to the application's general error
 *  handler, which reports it. */
export function onDrawingFailure(fail: (error: unknown) => void): void {
  onErrorCaptured((error, _, source) => {
    if (isPress(source)) return;
    fail(error);
    return false;
  });
}
