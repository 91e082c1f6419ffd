import { onErrorCaptured } from 'vue';
import { isPress } from '../../../toolkit/is-press';

/** Calls `fail` if the markup or code of a care protocol can't be drawn. Errors in event handlers are ignored, because
 *  the protocol stays usable after them. */
export function onDrawingFailure(fail: (error: unknown) => void): void {
  onErrorCaptured((error, _, source) => {
    if (isPress(source)) return;
    fail(error);
    return false;
  });
}
