import type { Page } from '@playwright/test';

interface Press {
  control: Element;
  words: string;
}

/** Runs in the page. Notes the control that each press has reached, and the text around it. */
function followPresses(): void {
  const pressed: Press[] = [];
  const wordsOf = (element?: Element | null) =>
    `${element?.getAttribute('aria-label') ?? ''} ${element?.textContent ?? ''}`.replace(/\s+/g, ' ').trim();
  const follow = ({ detail, target }: MouseEvent) => {
    const met = target as Element;
    const control = met.closest('button, a, label, .ion-focusable') ?? met;
    // Notes the text of the row, which says what the control is about. The control's own text may change, as that of
    // "Mute" does.
    if (detail) pressed.push({ control, words: wordsOf(control.closest('li, ion-item')) });
  };
  // Added after the page's own guard against double presses, so this listener gets only the presses that count.
  document.addEventListener('click', follow, true);
  Object.assign(window, { pressed, open: () => null });
  // Replaced, because without a screen the browser would never resolve this.
  Element.prototype.requestFullscreen = async () => {};
}

/** Runs in the page. Finds the first control whose kind isn't in `seen`, with its centre if it can be pressed. */
function findControl([root, seen]: readonly [string, readonly string[]]) {
  const controls = document.querySelectorAll<HTMLElement>(
    `${root} :is(button, ion-button, ion-item.ion-activatable):not([disabled], [inert] *, .is-left *)`,
  );
  const kindOf = (control: Element) => {
    const name = control.closest('li, ion-item')
      ? ''
      : (control.getAttribute('aria-label') ?? control.textContent.trim());
    return `${control.localName} ${control.className} ${name}`;
  };
  const control = [...controls].find((one) => !seen.includes(kindOf(one)));
  if (!control) return;
  control.scrollIntoView({ block: 'center', behavior: 'instant' });
  const { height, left, top, width } = control.getBoundingClientRect();
  const [x, y] = [left + width / 2, top + height / 2];
  return { kind: kindOf(control), place: control.contains(document.elementFromPoint(x, y)) ? { x, y } : undefined };
}

/** Presses each kind of control twice at one place, as a trembling hand does. Resolves with the cases in which the
 *  second press has reached something else than the first. `begin` opens the page again. */
export async function pressAllTwice(page: Page, root: string, begin: () => Promise<void>): Promise<string[]> {
  const strays: string[] = [];
  const seen: string[] = [];
  await begin();
  for (;;) {
    const control = await page.evaluate(findControl, [root, seen] as const);
    if (!control) return strays;
    seen.push(control.kind);
    if (!control.place) continue;
    await page.evaluate(followPresses);
    await page.mouse.click(control.place.x, control.place.y, { clickCount: 2 });
    const stray = await page.evaluate(() => {
      const [first, second] = (window as unknown as { pressed: Press[] }).pressed;
      const isSame = !second || (first!.control === second.control && first!.words === second.words);
      return isSame ? '' : `${first!.words} → ${second.words}`;
    });
    if (stray) strays.push(stray);
    await begin();
  }
}
