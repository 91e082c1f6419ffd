let loading: Promise<typeof import('./draw-chart')> | undefined;

/** Whoever expects a chart soon asks for it ahead: from then on it is there at once. Rejects without a connection. */
export function loadDrawing() {
  loading ??= import('./draw-chart').catch((error) => {
    loading = undefined;
    throw error;
  });
  return loading;
}
