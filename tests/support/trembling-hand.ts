import type { Page } from '@playwright/test';

interface Press {
  control: Element;
  words: string;
}

/** Notes what each press has reached, and what stood there. Runs in the page. */
function followPresses(): void {
  const pressed: Press[] = [];
  const wordsOf = (element?: Element | null) =>
    `${element?.getAttribute('aria-label') ?? ''} ${element?.textContent ?? ''}`.replace(/\s+/g, ' ').trim();
  const follow = ({ detail, target }: MouseEvent) => {
    const met = target as Element;
    const control = met.closest('button, a, label, .ion-focusable') ?? met;
    // Its own words may change, as those of "Mute" do. Those of its row say what it is about.
    if (detail) pressed.push({ control, words: wordsOf(control.closest('li, ion-item')) });
  };
  // Behind the page's own guard.
  document.addEventListener('click', follow, true);
  Object.assign(window, { pressed, open: () => null });
  // A browser without a screen has none, and waits for ever.
  Element.prototype.requestFullscreen = async () => {};
}

/** Finds the first control of a kind that `seen` doesn't name, and its middle if it can be pressed. Runs in the page. */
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

/** Presses each kind of control twice at one place, as a trembling hand does. Answers where the second half of a press has
 *  reached something else than the first. `begin` opens the page anew. */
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
