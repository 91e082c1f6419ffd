/*
 * Checks each step that `fitRows` takes and not only the final number of rows, with a fake text
 * area that records them.
 */
import { expect, test } from 'vitest';
import { fitRows } from './fit-rows';

/** Fake text area in which each character takes a row. */
class Area {
  readonly changes: number[] = [];

  constructor(
    readonly text: string,
    private count: number,
  ) {}

  get rows() {
    return this.count;
  }
  set rows(rows: number) {
    this.count = rows;
    // Records each assignment, also one that is taken back later. The count from the constructor
    // isn't recorded.
    this.changes.push(rows);
  }
  get overflows() {
    return this.text.length > this.count;
  }
}

// In the first case, "abc" grows from 1 to 3 rows. As that is more than one new row, 2 is tried
// again, but the text overflows, so 3 returns.
test.each([
  { case: 'grows row by row, and looks back once', from: '', to: 'abc', rows: 1, changes: [2, 3, 2, 3] },
  { case: 'scrolls at the maximum', from: 'abcd', to: 'abcdefgh', rows: 4, changes: [5] },
  { case: 'stays at the maximum while it still overflows', from: 'abcdefgh', to: 'abcdefg', rows: 5, changes: [] },
  { case: 'shrinks, one row too far and back', from: 'abcd', to: 'ab', rows: 4, changes: [3, 2, 1, 2] },
  { case: 'never shrinks below the minimum', from: 'abc', to: 'a', rows: 3, min: 2, changes: [2] },
  { case: 'returns to the minimum at once when emptied', from: 'abcde', to: '', rows: 5, changes: [1] },
  { case: 'keeps its rows while the text grows within them', from: 'a', to: 'ab', rows: 4, changes: [] },
])('$case', ({ from, to, rows, min = 1, changes }) => {
  const area = new Area(to, rows);
  fitRows(area, { min, max: 5 }, from);
  expect(area.changes).toEqual(changes);
});
