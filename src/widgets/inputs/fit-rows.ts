export interface TextRows {
  rows: number;
  readonly text: string;
  /** true if the text needs more rows than the text area has */
  readonly overflows: boolean;
}

export interface RowLimits {
  min: number;
  max: number;
}

/** Changes the number of rows of a text area, one by one, until the text fits. `lastText` is the text at the previous
 *  call. */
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
    // While the text overflows, the area has a scrollbar, which makes the lines shorter. So the text needs more rows.
    // When the scrollbar has gone, the text may fit without the last new row.
    if (!area.overflows && area.rows > before + 1) {
      area.rows--;
      if (area.overflows) area.rows++;
    }
    return true;
  };
  // A text that got longer hardly ever needs fewer rows. Not trying fewer rows saves work at each key press.
  if (grow() || area.overflows || text.length > lastText.length) return;
  while (area.rows > min) {
    area.rows--;
    if (area.overflows) {
      grow();
      return;
    }
  }
}
