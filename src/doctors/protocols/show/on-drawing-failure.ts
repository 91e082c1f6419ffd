import { onErrorCaptured } from 'vue';

/** Vue's names for what a press runs, while developing and in the finished page. */
const OF_PRESS = /event handler|#runtime-[56]$/;

/** Called when what the makers of a care protocol wrote can't be drawn. A press that fails leaves the screen as it is. */
export function onDrawingFailure(fail: (error: unknown) => void): void {
  onErrorCaptured((error, _, source) => {
    if (OF_PRESS.test(source)) return;
    fail(error);
    return false;
  });
}
