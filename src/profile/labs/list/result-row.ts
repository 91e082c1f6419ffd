import { formatDate, parseDate } from '../../../localization';
import type { LabCatalogItem, LabResult } from '../../model/lab-results';
import { rowOfTest, rowsOfPanel, standingOfRow } from '../rules/lab-rows';
import type { Standing } from '../rules/reference-range';

/** What the list says of a result. */
export interface ResultRow {
  date: string;
  /** of a single test */
  value?: string;
  units?: string;
  standing?: Standing;
  /** how many values of a panel are outside their range */
  outside: number;
}

/** `item`: what the catalogue knows of it, as soon as that has arrived. */
export function rowOfResult(result: LabResult, item?: LabCatalogItem): ResultRow {
  const { dateCreated, isPanel, values } = result;
  const row = { date: formatDate(parseDate(dateCreated)!, 'd MMM yyyy'), outside: 0 };
  if (isPanel) return { ...row, outside: item ? rowsOfPanel(item, values).filter(standingOfRow).length : 0 };
  const [first] = values;
  // A range in another unit says nothing about the value.
  const isComparable = item && first && (first.units ?? '') === (item.loinc.units ?? '');
  const standing = isComparable ? standingOfRow(rowOfTest(item, first.value)) : undefined;
  return { ...row, value: first?.value, units: first?.units, standing };
}
