/** Step on the way to an element. Each begins at the elements that the previous one has found. */
export type Step =
  | { css: string }
  | { role: string; name?: Wanted }
  | { text: Wanted }
  | { hasText: Wanted }
  /** position among the elements; a negative one counts from the end */
  | { index: number };

/** Expected text: a part of it in upper or lower case, the exact text, or a pattern with its flags. */
export interface Wanted {
  text: string;
  isExact?: boolean;
  flags?: string;
}

export interface Found {
  count: number;
  isVisible?: boolean;
  text?: string;
  value?: string;
  /** point at which a press reaches the element; missing while the element moves or is covered */
  point?: { x: number; y: number };
  cover?: string;
}

/** Finds elements as Playwright does, also in shadow trees, and scrolls the first one into view. Runs in the page, so
 *  it can't use anything from outside. */
export async function find(steps: Step[]): Promise<Found> {
  const tags: Record<string, string> = {
    button: 'button, summary, input[type=submit]',
    checkbox: 'input[type=checkbox]',
    group: 'fieldset',
    heading: 'h1, h2, h3, h4',
    img: 'img',
    link: 'a[href]',
    radio: 'input[type=radio]',
    searchbox: 'input[type=search]',
    textbox: 'textarea, input:not([type=checkbox], [type=radio], [type=file], [type=search])',
  };
  const plain = (text = '') => text.replace(/\s+/g, ' ').trim();
  const textOf = (element?: Element | null) => plain(element?.textContent ?? '');
  const fits = (text: string, wanted?: Wanted) => {
    if (!wanted) return true;
    if (wanted.flags !== undefined) return new RegExp(wanted.text, wanted.flags).test(text);
    if (wanted.isExact) return text === plain(wanted.text);
    return text.toLowerCase().includes(plain(wanted.text).toLowerCase());
  };
  const hostOf = (element: Element) => (element.getRootNode() as ShadowRoot).host as Element | undefined;
  const inside = (root: ParentNode): Element[] =>
    [...root.querySelectorAll('*')].flatMap((element) =>
      element.shadowRoot ? [element, ...inside(element.shadowRoot)] : [element],
    );
  const isShown = (element: Element) =>
    element.checkVisibility({ visibilityProperty: true }) && element.getClientRects().length > 0;
  const nameOf = (element: Element) => {
    const ids = element.getAttribute('aria-labelledby')?.split(' ') ?? [];
    const labels = ids.map((id) => (element.getRootNode() as Document).getElementById(id));
    const attribute = (name: string) => element.getAttribute(name);
    return (
      attribute('aria-label') ||
      plain([...labels, ...((element as HTMLInputElement).labels ?? [])].map(textOf).join(' ')) ||
      textOf(element) ||
      // The text of a control is outside its shadow tree.
      textOf(hostOf(element)) ||
      attribute('alt') ||
      attribute('title') ||
      attribute('placeholder') ||
      ''
    );
  };
  const isOfRole = (element: Element, role: string) =>
    (element.getAttribute('role') ?? (element.matches(tags[role] ?? role) && role)) === role;

  const follow = (from: Element[], step: Step): Element[] => {
    if ('index' in step) return [from.at(step.index)].filter((element) => element !== undefined);
    if ('hasText' in step) return from.filter((element) => fits(textOf(element), step.hasText));
    const all = [...new Set(from.flatMap((element) => inside(element.shadowRoot ?? element).concat(inside(element))))];
    if ('css' in step) return all.filter((element) => element.matches(step.css));
    if ('role' in step)
      return all.filter(
        (element) =>
          isOfRole(element, step.role) &&
          isShown(element) &&
          !element.closest('[inert], .is-left, [aria-hidden=true]') &&
          fits(nameOf(element), step.name),
      );
    const fitting = all.filter((element) => fits(textOf(element), step.text));
    return fitting.filter((element) => !fitting.some((other) => other !== element && element.contains(other)));
  };

  const elements = steps.reduce(follow, [document.documentElement]);
  const [element] = elements;
  if (!element || !isShown(element)) return { count: elements.length };
  const found: Found = {
    count: elements.length,
    isVisible: true,
    text: textOf(element),
    ...('value' in element && { value: String(element.value) }),
  };
  element.scrollIntoView({ block: 'nearest', behavior: 'instant' });
  const before = element.getBoundingClientRect();
  await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
  const { left, top, width, height } = element.getBoundingClientRect();
  const isMoving = left !== before.left || top !== before.top;
  // If the page's font is still loading, texts may get shorter, and everything below them moves.
  const isFontLate = document.documentElement.matches('.is-font-late');
  if (isMoving || isFontLate || element.matches(':disabled')) return found;

  const point = { x: left + width / 2, y: top + height / 2 };
  let hit = document.elementFromPoint(point.x, point.y);
  for (let root = hit?.shadowRoot; root; root = hit?.shadowRoot) {
    const deeper = root.elementFromPoint(point.x, point.y);
    if (!deeper || deeper === hit) break;
    hit = deeper;
  }
  for (let node = hit; node; node = node.assignedSlot ?? node.parentElement ?? hostOf(node) ?? null)
    if (node === element || (node as HTMLLabelElement).control === element) return { ...found, point };
  return { ...found, cover: hit?.outerHTML.slice(0, 200) };
}
