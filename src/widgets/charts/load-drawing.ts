let loading: Promise<typeof import('./draw-chart')> | undefined;

/** Loads the drawing module once for all charts. Screens that will soon show a chart call this as a prefetch. After
 *  a failure, the next call tries again. */
export function loadDrawing() {
  loading ??= import('./draw-chart').catch((error) => {
    loading = undefined;
    throw error;
  });
  return loading;
}
