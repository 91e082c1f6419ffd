import { onErrorCaptured } from 'vue';
import { isPress } from '../../../toolkit/is-press';

/** Called when what the makers of a care protocol wrote can't be drawn. A press that fails leaves the screen as it is. */
export function onDrawingFailure(fail: (error: unknown) => void): void {
  onErrorCaptured((error, _, source) => {
    if (isPress(source)) return;
    fail(error);
    return false;
  });
}
