type MeasureWidth = (element: Element) => number;

/** Ways to find how wide a picture grid may be, named by `calculation`. Scripts of editions add theirs. */
export const containerWidths: Record<string, MeasureWidth> = {
  ParentWidth: (element) => element.parentElement?.clientWidth ?? 0,
};

const NARROWEST = 200;
/** what stands beside a grid */
const MARGIN = 30;

export function availableWidth(element: Element, calculation?: string | number): number {
  if (typeof calculation === 'number') return calculation - MARGIN;
  const measure = calculation && containerWidths[calculation];
  return (measure ? measure(element) || NARROWEST : document.body.clientWidth) - MARGIN;
}
