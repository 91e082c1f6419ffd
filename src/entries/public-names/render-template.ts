import { wait } from '../../shell/helpers/wait';
import { elementOf } from './script-screen';

type Draw = (markup: string, data: object) => string;

let draw: Draw | undefined;

/** The compiler of markup is the heaviest part of an edition, and hardly a script needs it before the first screen. */
export async function fetchRenderer(): Promise<Draw> {
  draw ??= (await import('../../widgets/server-markup/render-markup')).renderMarkup;
  return draw;
}

let count = 0;

/** `vemoraThread.renderTemplate`: the markup of a template of the page with the values of `data`. Until the compiler is
 *  there it is an empty place, which fills itself. */
export function renderTemplate(id: string, data: object): string {
  const markup = elementOf(id)?.innerHTML ?? '';
  if (draw) return draw(markup, data);
  const place = `rendered-template-${++count}`;
  void fetchRenderer().then(async (render) => {
    // The caller may still be about to put it on the page.
    await wait(0);
    const element = document.getElementById(place);
    if (element) element.outerHTML = render(markup, data);
  });
  return `<span id="${place}"></span>`;
}
