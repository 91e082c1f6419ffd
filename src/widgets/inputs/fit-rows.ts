export interface TextRows {
  rows: number;
  readonly text: string;
  /** more text than the rows show */
  readonly overflows: boolean;
}

export interface RowLimits {
  min: number;
  max: number;
}

/** Gives a text area the rows that its text needs, one at a time. `lastText` is the text that it was fitted to last. */
export function fitRows(area: TextRows, { min, max }: RowLimits, lastText: string): void {
  const { text } = area;
  if (!text) {
    if (area.rows !== min) area.rows = min;
    return;
  }
  const grow = () => {
    const before = area.rows;
    while (area.overflows && area.rows < max) area.rows++;
    if (area.rows === before) return false;
    // While the text overflowed, a scrollbar may have taken the width of a word.
    if (!area.overflows && area.rows > before + 1) {
      area.rows--;
      if (area.overflows) area.rows++;
    }
    return true;
  };
  // A text that became longer on the same rows needs no look at fewer rows: that is every ordinary key press.
  if (grow() || area.overflows || text.length > lastText.length) return;
  while (area.rows > min) {
    area.rows--;
    if (area.overflows) {
      grow();
      return;
    }
  }
}
