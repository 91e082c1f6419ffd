type MeasureWidth = (element: Element) => number;

/** Functions that measure the width for a picture grid, by name. Scripts of clinics can add their own. */
export const containerWidths: Record<string, MeasureWidth> = {
  ParentWidth: (element) => element.parentElement?.clientWidth ?? 0,
};

const NARROWEST = 200;
/** pixels beside a grid that are taken by other content */
const MARGIN = 30;

export function availableWidth(element: Element, calculation?: string | number): number {
  if (typeof calculation === 'number') return calculation - MARGIN;
  const measure = calculation && containerWidths[calculation];
  return (measure ? measure(element) || NARROWEST : document.body.clientWidth) - MARGIN;
}
