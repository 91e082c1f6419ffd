const COLUMN = '.pages';

export const pageElement = (index: number): HTMLElement | null => document.querySelector(`[data-page="${index}"]`);

export function showPage(index: number): void {
  pageElement(index)?.scrollIntoView({ block: 'start' });
}

/** Returns the middle of the visible part of a page, in pixels of the page at 100 % zoom. */
export function middleOf(index: number, scale: number): { x: number; y: number } {
  const page = pageElement(index)!.getBoundingClientRect();
  const column = document.querySelector(COLUMN)!.getBoundingClientRect();
  const middle = (from: number, to: number, start: number) => ((from + to) / 2 - start) / scale;
  return {
    x: middle(Math.max(page.left, column.left), Math.min(page.right, column.right), page.left),
    y: middle(Math.max(page.top, column.top), Math.min(page.bottom, column.bottom), page.top),
  };
}
