import { wait } from '../../shell/helpers/wait';
import { elementOf } from './script-screen';

type Draw = (markup: string, data: object) => string;

let draw: Draw | undefined;

/** Loads the compiler for HTML templates on demand. It is the largest part of the code for clinics' scripts, and few
 *  of them need it before the first screen. */
export async function fetchRenderer(): Promise<Draw> {
  draw ??= (await import('../../widgets/server-markup/render-markup')).renderMarkup;
  return draw;
}

let count = 0;

/** Returns a template's HTML with the values of `data`, or a placeholder until the compiler has loaded. */
export function renderTemplate(id: string, data: object): string {
  const markup = elementOf(id)?.innerHTML ?? '';
  if (draw) return draw(markup, data);
  const place = `rendered-template-${++count}`;
  void fetchRenderer().then(async (render) => {
    // Waits a moment, because the caller may not have added the placeholder to the page yet.
    await wait(0);
    const element = document.getElementById(place);
    if (element) element.outerHTML = render(markup, data);
  });
  return `<span id="${place}"></span>`;
}
