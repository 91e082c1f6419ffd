let loading: Promise<typeof import('./draw-chart')> | undefined;

/** Loads the drawing module once for all charts. Where a chart is likely to follow, call this early as a prefetch.
 *  Rejects without a connection; the next call then tries again. */
export function loadDrawing() {
  loading ??= import('./draw-chart').catch((error) => {
    loading = undefined;
    throw error;
  });
  return loading;
}
