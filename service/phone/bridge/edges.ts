const LAYER =
  'position: fixed; left: 50%; z-index: 2147483647; translate: -50%; background: #000; pointer-events: none;';

/** What an iPhone lays over the page: its camera above, and the line that is swiped below. */
export function drawEdges(): void {
  for (const edge of [
    'top: 11px; width: 126px; height: 37px; border-radius: 19px',
    'bottom: 8px; width: 139px; height: 5px; border-radius: 3px',
  ]) {
    const layer = document.createElement('div');
    layer.style.cssText = LAYER + edge;
    layer.setAttribute('aria-hidden', 'true');
    document.body.append(layer);
  }
}
