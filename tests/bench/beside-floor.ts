export interface Opening {
  /** what is pressed */
  press: string;
  /** what opens */
  view: string;
  /** inside of it: it is there */
  sign: string;
  /** what is pressed to leave it */
  leave: string;
  /** in the view as well, and there before */
  beside?: string;
  /** shows its end first */
  scroller?: string;
}

/** Runs in the page: milliseconds from a press until the view is seen, and the same for what is seen then as finished
 *  HTML. */
export async function besideItsFloor(opening: Opening): Promise<[number, number]> {
  const atRest = () => new Promise((done) => setTimeout(done, 1000));
  const painted = async () => {
    await new Promise(requestAnimationFrame);
    await new Promise((done) => setTimeout(done));
  };
  /** Begins after a frame, and counts to the end of the one that shows it. */
  const time = async (work: () => void, isShown: () => unknown) => {
    await painted();
    const start = performance.now();
    // Asked for first: what the application leaves until after its frame doesn't count.
    const frame = painted();
    work();
    for (await frame; !isShown(); ) await painted();
    return performance.now() - start;
  };
  const view = () => document.querySelector(opening.view);
  const own = await time(
    () => document.querySelector<HTMLElement>(opening.press)!.click(),
    () => view()?.querySelector<HTMLElement>(opening.sign)?.offsetHeight,
  );

  const place = view()!.cloneNode(true) as Element;
  if (opening.beside) place.querySelector(opening.beside)?.remove();
  const html = place.innerHTML;
  place.replaceChildren();
  await atRest();
  document.querySelector<HTMLElement>(opening.leave)!.click();
  await atRest();
  view()!.after(place);
  const floor = await time(
    () => {
      place.innerHTML = html;
      const list = opening.scroller && place.querySelector(opening.scroller);
      if (list) list.scrollTop = list.scrollHeight;
    },
    () => true,
  );
  place.remove();
  return [own, floor];
}

export const median = (times: number[]): number => times.sort((one, other) => one - other)[times.length >> 1]!;
