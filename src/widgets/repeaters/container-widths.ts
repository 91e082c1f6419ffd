type MeasureWidth = (element: Element) => number;

/** Ways to find how wide a picture grid may be, named by `calculation`. Scripts of editions add theirs. */
export const containerWidths: Record<string, MeasureWidth> = {
  ParentWidth: (element) => element.parentElement?.clientWidth ?? 0,
  /** What the style of `MessageDocuments` leaves. To ask for it, the browser would have to lay out a whole conversation before
   *  its pictures are drawn, and once more after. */
  Conversation: () => Math.min(innerWidth * 0.78 - 20, 352),
};

const NARROWEST = 200;
/** what stands beside a grid */
const MARGIN = 30;

export function availableWidth(element: Element, calculation?: string): number {
  const measure = calculation && containerWidths[calculation];
  return (measure ? measure(element) || NARROWEST : document.body.clientWidth) - MARGIN;
}
