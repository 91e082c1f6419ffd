import { formatDate, parseDate } from '../../../localization';
import type { LabResult } from '../../model/lab-results';

/** Texts that the list shows for a result. */
export interface ResultRow {
  date: string;
  /** value of a single test; missing for a panel, which has several values */
  value?: string;
  units?: string;
}

export function rowOfResult({ dateCreated, isPanel, values = [] }: LabResult): ResultRow {
  const date = formatDate(parseDate(dateCreated)!, 'd MMM yyyy');
  return isPanel ? { date } : { date, value: values[0]?.value, units: values[0]?.units };
}
