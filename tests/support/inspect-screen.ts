/** Runs in the page. Returns everything on the visible screen that some people couldn't read: text with too little
 *  contrast, text that is cut off or torn, content wider than its page, and landmarks that a screen reader can't
 *  distinguish. */
export function inspectScreen(): string[] {
  // A set, because several texts of one element can give the same message, which is then reported
  // once.
  const problems = new Set<string>();
  /** Returns the parent inside which an element is drawn, also across shadow trees. */
  const parentOf = (element: Element): Element | null =>
    element.assignedSlot ?? element.parentElement ?? ((element.getRootNode() as ShadowRoot).host || null);
  // The list begins with the element itself and ends at the outermost one. The code below relies
  // on this order, from front to back.
  const ancestors = (element: Element): Element[] => {
    const parent = parentOf(element);
    return parent ? [element, ...ancestors(parent)] : [element];
  };
  // Only a text is accepted as class name, because the className of an SVG element is an object.
  const nameOf = (element: Element, text = element.textContent ?? '') =>
    `${element.localName}${element.className && typeof element.className === 'string' ? `.${element.className.split(' ')[0]}` : ''} "${text.trim().replace(/\s+/g, ' ').slice(0, 40)}"`;

  type Colour = [number, number, number, number];
  // Painting one pixel lets the browser turn every notation of a colour into plain numbers.
  const canvas = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })!;
  const known = new Map<string, Colour>();
  const read = (text: string): Colour => {
    let colour = known.get(text);
    if (!colour) {
      // Without clearing, a translucent colour would mix with the one that was read before it.
      canvas.clearRect(0, 0, 1, 1);
      canvas.fillStyle = text;
      canvas.fillRect(0, 0, 1, 1);
      const [red, green, blue, alpha] = canvas.getImageData(0, 0, 1, 1).data;
      // Red, green and blue stay between 0 and 255, but alpha is scaled to between 0 and 1, as the
      // blending below needs it.
      colour = [red!, green!, blue!, alpha! / 255];
      known.set(text, colour);
    }
    return colour;
  };
  // Expects an opaque lower colour, so the result is opaque too. Black with alpha 0.5 over white
  // gives 127.5 in each part.
  const over = ([r, g, b, a]: Colour, [r2, g2, b2]: Colour): Colour => [
    r * a + r2 * (1 - a),
    g * a + g2 * (1 - a),
    b * a + b2 * (1 - a),
    1,
  ];
  // Relative luminance as WCAG defines it, from 0 for black to 1 for white.
  const light = ([r, g, b]: Colour): number => {
    const [red, green, blue] = [r, g, b].map((part) => {
      const share = part / 255;
      return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
    });
    return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!;
  };
  /** Returns the colour behind an element, or `undefined` if there is a picture behind it. */
  const groundOf = (chain: Element[]): Colour | undefined => {
    const layers: Colour[] = [];
    for (const element of chain) {
      const { backgroundColor, backgroundImage } = getComputedStyle(element);
      if (backgroundImage !== 'none') return;
      const colour = read(backgroundColor);
      if (colour[3] > 0) layers.push(colour);
      // Nothing behind an opaque layer can show through, so the search ends here.
      if (colour[3] === 1) break;
    }
    // Blends from the rearmost layer to the front one, starting with white in case no layer is
    // opaque.
    return layers.reduceRight((below, layer) => over(layer, below), [255, 255, 255, 1] as Colour);
  };
  // The probe must be in the document, or it would have no computed colour. It is removed before
  // the texts are searched.
  const probe = document.body.appendChild(document.createElement('i'));
  probe.style.background = 'Canvas';
  /** Colour that the browser draws behind texts if the user has chosen their own colours; `false` otherwise. */
  const plate = matchMedia('(forced-colors: active)').matches && read(getComputedStyle(probe).backgroundColor);
  probe.remove();
  const isSeen = (element: Element): boolean =>
    element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
    !element.closest('[inert], .is-left, .unseen');

  interface Box {
    top: number;
    right: number;
    bottom: number;
    left: number;
  }
  // If the boxes don't meet, the result has a negative width or height, which hasRoom rejects.
  const common = (one: Box, other: Box): Box => ({
    top: Math.max(one.top, other.top),
    right: Math.min(one.right, other.right),
    bottom: Math.min(one.bottom, other.bottom),
    left: Math.max(one.left, other.left),
  });
  /** Returns short words that are broken into two lines. Browsers may break longer words if they know the language. */
  const tornWords = (node: Node): string[] => {
    const range = document.createRange();
    // Takes words of 2 to 11 letters that stand between spaces, brackets or punctuation. The parts
    // of "well-known" are left out, because a line may end after a hyphen. The positions count
    // from the start of the untrimmed text, as the range needs them.
    const words = [...node.textContent!.matchAll(/(?<![^\s(])\p{L}{2,11}(?![^\s),.:!?])/gu)];
    const isTorn = ({ 0: word, index }: RegExpExecArray) => {
      range.setStart(node, index);
      range.setEnd(node, index + word.length);
      // A word on one line has one upper edge. Rounding keeps fractions of a pixel from counting
      // as a second line.
      return new Set([...range.getClientRects()].map(({ top }) => Math.round(top))).size > 1;
    };
    return words.filter(isTorn).map(([word]) => word);
  };
  // Small overlaps are tolerated, because the boxes of neighbouring lines often touch.
  const hasRoom = ({ bottom, left, right, top }: Box) => right - left > 3 && bottom - top > 6;
  /** visible lines of text that were read so far */
  const lines: { box: Box; name: string }[] = [];
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const element = node.parentElement!;
    const text = node.textContent!.trim();
    if (!text || !isSeen(element) || element.closest('script, style, option, svg, iframe')) continue;
    const range = document.createRange();
    range.selectNodeContents(node);
    const place = range.getBoundingClientRect();
    if (place.width < 2 || place.height < 2) continue;
    // A text inside a control is drawn with the control's own colours.
    const drawn = (node as Text).assignedSlot ?? element;
    const chain = ancestors(drawn);
    const name = nameOf(element, text);
    // The part of the window in which the text can show: the visible area, cut down by each
    // ancestor that clips or scrolls its content.
    const window = chain
      .filter((one) => getComputedStyle(one).overflow !== 'visible')
      .map((one): Box => one.getBoundingClientRect())
      .reduce(common, { top: 0, right: innerWidth, bottom: innerHeight, left: 0 });
    const own = [...range.getClientRects()].map((line) => common(line, window)).filter(hasRoom);
    // Compares with earlier texts only. The text's own lines are added afterwards, so they can't
    // be reported as covering each other.
    for (const line of own) {
      const covered = lines.find(({ box }) => hasRoom(common(box, line)));
      if (covered) problems.add(`${name} lies over ${covered.name}`);
    }
    lines.push(...own.map((box) => ({ box, name })));
    if (own.length > 1) for (const word of tornWords(node)) problems.add(`torn: "${word}" in ${name}`);
    const style = getComputedStyle(drawn);

    // Disabled and busy elements get no ground, which skips the contrast check for them.
    const isIdle = chain.some((one) => one.matches(':disabled, [disabled], [aria-disabled=true], [aria-busy=true]'));
    const hasPlate = plate && style.getPropertyValue('forced-color-adjust') !== 'none';
    const ground = isIdle ? undefined : hasPlate ? plate : groundOf(chain);
    if (ground) {
      // Opacity multiplies along the chain: 0.5 inside 0.8 leaves 0.4 of the text's colour.
      const opacity = chain.reduce((share, one) => share * Number(getComputedStyle(one).opacity), 1);
      const [r, g, b, a] = read(style.color);
      // The lighter value comes first, so the ratio is at least 1, whether the text is dark or
      // light. Black on white gives 1.05 / 0.05 = 21.
      const [one, other] = [light(over([r, g, b, a * opacity], ground)), light(ground)].sort((x, y) => y - x);
      const contrast = (one! + 0.05) / (other! + 0.05);
      const size = Number.parseFloat(style.fontSize);
      // Large text, or slightly smaller bold text, needs a ratio of only 3.
      const wanted = size >= 24 || (size >= 18.6 && Number(style.fontWeight) >= 700) ? 3 : 4.5;
      if (contrast < wanted - 0.01) problems.add(`contrast ${contrast.toFixed(1)}: ${name}`);
    }

    // A text may disappear completely if a phone has no room for it.
    if (!own.length) continue;
    // The nearest ancestor that clips or scrolls decides, and the loop ends there. If it scrolls,
    // the user can reach the rest of the text, so nothing is reported. Boxes with a line clamp may
    // cut their text.
    for (const box of chain) {
      const { overflowX, overflowY, textOverflow, webkitLineClamp } = getComputedStyle(box);
      if (overflowX === 'auto' || overflowX === 'scroll' || overflowY === 'auto' || overflowY === 'scroll') break;
      if (overflowX === 'visible' && overflowY === 'visible') continue;
      const { bottom, right, left, top } = box.getBoundingClientRect();
      if (textOverflow === 'ellipsis' && webkitLineClamp === 'none') {
        // A long text may end with "…", but at least half of it must be visible.
        if (box.scrollWidth > box.clientWidth * 2) problems.add(`hardly there: ${name}`);
      } else if (
        webkitLineClamp === 'none' &&
        // A text with this class disappears completely if there is no room for it.
        !element.matches('.gives-way') &&
        (place.right > right + 2 || place.left < left - 2 || place.bottom > bottom + 3 || place.top < top - 3)
      )
        problems.add(`cut off: ${name}`);
      break;
    }
  }

  for (const button of [...document.querySelectorAll('ion-toolbar :is(ion-button, a)')].filter(isSeen)) {
    const { left, right } = button.getBoundingClientRect();
    if (left < -1 || right > innerWidth + 1) problems.add(`outside of the window: ${nameOf(button)}`);
  }

  const fields = [...document.querySelectorAll('input, textarea')].filter(isSeen);
  for (const field of fields) {
    const { height, left, top } = field.getBoundingClientRect();
    // The text begins after the left padding. With a left edge of 20 and a padding of 40 it begins
    // at 60, so a sign from 30 to 54 is fine, but one from 50 to 70 is reported.
    const begin = left + Number.parseFloat(getComputedStyle(field).paddingLeft);
    const signs = field.parentElement!.querySelectorAll('svg, ion-icon');
    for (const sign of signs) {
      const box = sign.getBoundingClientRect();
      if (isSeen(sign) && box.left < begin && box.right > begin + 2 && box.top < top + height && box.bottom > top)
        problems.add(`a sign covers the text of ${nameOf(field, field.getAttribute('placeholder') ?? '')}`);
    }
  }

  // Ionic scrolls the content in an element within the shadow tree, so the width must be measured
  // there.
  const pages = [document.scrollingElement!, ...document.querySelectorAll('ion-content')]
    .filter(isSeen)
    .map((page) => page.shadowRoot?.querySelector('.inner-scroll') ?? page);
  for (const page of pages)
    if (page.scrollWidth > page.clientWidth + 1) problems.add(`too wide: ${page.scrollWidth} in ${page.clientWidth}`);

  const LANDMARKS: Record<string, string> = { main: 'main', nav: 'navigation', aside: 'complementary' };
  // An explicit role takes precedence over the one that the element has by its name.
  const landmarkOf = (element: Element) => element.getAttribute('role') ?? LANDMARKS[element.localName] ?? '';
  const isLandmark = (element: Element) =>
    ['banner', 'main', 'navigation', 'complementary'].includes(landmarkOf(element));
  const landmarks = [...document.querySelectorAll('[role], main, nav, aside')].filter(
    (element) => isLandmark(element) && isSeen(element),
  );
  const labelOf = (element: Element) =>
    element.getAttribute('aria-label') ??
    document.getElementById(element.getAttribute('aria-labelledby') ?? '')?.textContent ??
    '';
  const names = landmarks.map((element) => `${landmarkOf(element)} "${labelOf(element)}"`);
  // Only the second and later ones differ from their first position. Two navigations without a
  // label count as having the same name.
  for (const [index, name] of names.entries())
    if (names.indexOf(name) !== index) problems.add(`two landmarks of one name: ${name}`);
  for (const element of landmarks) {
    // The first entry is the landmark itself and must be dropped, or each would seem to lie in
    // itself.
    const outer = ancestors(element).slice(1).find(isLandmark);
    if (outer) problems.add(`landmark ${landmarkOf(element)} lies in ${landmarkOf(outer)}`);
  }
  if (!names.some((name) => name.startsWith('main'))) problems.add('no main part');
  return [...problems];
}
