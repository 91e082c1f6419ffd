import { formatDate, parseDate } from '../../../localization';
import type { LabResult } from '../../model/lab-results';

/** Data of a result in the list. */
export interface ResultRow {
  date: string;
  /** value of a single test */
  value?: string;
  units?: string;
}

export function rowOfResult({ dateCreated, isPanel, values = [] }: LabResult): ResultRow {
  const date = formatDate(parseDate(dateCreated)!, 'd MMM yyyy');
  return isPanel ? { date } : { date, value: values[0]?.value, units: values[0]?.units };
}
