const LOOK = `
  :root { --edge-top: 59px; --edge-bottom: 34px }
  .phone-edge { position: fixed; z-index: 2147483647; border-radius: 19px; background: #000; pointer-events: none }
  .camera { top: 11px; left: calc(50% - 63px); width: 126px; height: 37px }
  .line { bottom: 8px; left: calc(50% - 70px); width: 139px; height: 5px }
  @media (orientation: landscape) and (max-height: 500px) {
    :root { --edge-top: 0px; --edge-right: 59px; --edge-bottom: 21px; --edge-left: 59px }
    .camera { top: calc(50% - 63px); left: 11px; width: 37px; height: 126px }
  }`;

/** Draws what covers the page on an iPhone: the camera, which moves when the phone is turned, and the line at the
 *  bottom. */
export function drawEdges(): void {
  const style = new CSSStyleSheet();
  style.replaceSync(LOOK);
  document.adoptedStyleSheets.push(style);
  for (const edge of ['camera', 'line']) {
    const layer = document.createElement('div');
    layer.className = `phone-edge ${edge}`;
    layer.setAttribute('aria-hidden', 'true');
    document.body.append(layer);
  }
}
