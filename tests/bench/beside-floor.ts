export interface Opening {
  /** selector of the control that opens the view */
  press: string;
  /** selector of the view */
  view: string;
  /** selector of an element in the view. Once it is visible, the view counts as open. */
  sign: string;
  /** selector of the control that closes the view */
  leave: string;
  /** selector of a part of the view that was visible before */
  beside?: string;
  /** selector of a list that opens at its end */
  scroller?: string;
}

/** Runs in the page. Resolves with the milliseconds from a press until the view is visible, and with the floor: the
 *  time for the same content as finished HTML. */
export async function besideItsFloor(opening: Opening): Promise<[number, number]> {
  const atRest = () => new Promise((done) => setTimeout(done, 1000));
  const painted = async () => {
    await new Promise(requestAnimationFrame);
    await new Promise((done) => setTimeout(done));
  };
  /** Measures from the end of a frame to the end of the frame that shows the result. */
  const time = async (work: () => void, isShown: () => unknown) => {
    await painted();
    const start = performance.now();
    // Requested before the work, so that anything which the application delays until after its frame doesn't count.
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
