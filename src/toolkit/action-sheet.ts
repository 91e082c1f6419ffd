export interface SheetAction {
  text?: string;
  id?: string;
  /** "alert-text" marks an action that can't be undone */
  cssClass?: string;
  callback?: (action: this, index: number) => void;
}

export type PopupDirection = 'left' | 'right' | 'up' | 'down';

interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

const GAP = 8;

/** Returns the position of a sheet beside its anchor, shifted where needed to stay inside the window. */
export function placeBeside(
  anchor: Box,
  sheet: Pick<Box, 'width' | 'height'>,
  page: Pick<Box, 'width' | 'height'>,
  direction: PopupDirection,
): { left: number; top: number } {
  const isBeside = direction === 'left' || direction === 'right';
  const left = {
    left: anchor.left - GAP - sheet.width,
    right: anchor.left + anchor.width + GAP,
    up: anchor.left + (anchor.width - sheet.width) / 2,
    down: anchor.left + (anchor.width - sheet.width) / 2,
  }[direction];
  const top = isBeside
    ? anchor.top
    : direction === 'up'
      ? anchor.top - GAP - sheet.height
      : anchor.top + anchor.height + GAP;
  const inside = (start: number, size: number, room: number) => Math.max(GAP, Math.min(start, room - size - GAP));
  return { left: inside(left, sheet.width, page.width), top: inside(top, sheet.height, page.height) };
}
