import { texts } from '../../../localization';
import type { LabCatalogItem, LabResultValue, LabSheetScan } from '../../model/lab-results';

/** A test and its value, as screens show it. */
export interface LabRow {
  /** 0 for a test that only a lab sheet knows */
  id: number;
  name: string;
  units: string;
  /** the reference range as a text */
  curated: string;
  refs: unknown[];
  itemValue: string;
  /** goes along with a value that was given to a panel */
  isPanel?: boolean;
  /** on a scanned panel: it will be added */
  selected?: boolean;
}

/** What the server can tell about a test. */
export const prepareRefs = ({ component, loinc }: LabCatalogItem): unknown[] => [
  ...(component?.refs ?? []),
  ...(loinc.refs ?? []),
];

export function rowOfTest(item: LabCatalogItem, itemValue = '', name = item.loinc.component): LabRow {
  const { units = '', curated = '' } = item.loinc;
  return { id: item.id, name, units, curated, refs: prepareRefs(item), itemValue };
}

const customRow = (name: string, itemValue: string): LabRow => ({
  id: 0,
  name,
  units: '',
  curated: '',
  refs: [],
  itemValue,
});

/** The catalogue's tests that the result has a value for, also an empty one. */
export const rowsOfPanel = ({ children = [] }: LabCatalogItem, values: LabResultValue[] = []): LabRow[] =>
  children.flatMap((item) => {
    const held = values.find(({ id }) => id === item.id);
    return held ? { ...rowOfTest(item, held.value), ...(held.isPanel && { isPanel: true }) } : [];
  });

export const rowsOfSheet = ({ values }: LabSheetScan): LabRow[] =>
  values.map(({ name, value }) => ({ ...customRow(name, value), selected: true }));

export const rowsOfCustomPanel = (values: LabResultValue[] = []): LabRow[] =>
  values.map(({ name = '', value }) => customRow(name, value));

/** A panel's values as they are stored. */
export const valuesOfRows = (rows: LabRow[]): LabResultValue[] =>
  rows.map(({ id, itemValue, isPanel }) => ({
    id,
    value: itemValue,
    ...((isPanel || !itemValue) && { isPanel: true }),
  }));

export const valuesOfCustomRows = (rows: LabRow[]): LabResultValue[] =>
  rows.map(({ itemValue, name }) => ({ id: 0, value: itemValue, name }));

/** The range behind its label, which the catalogue may have put there itself. */
export function parseText(text: string): string {
  const label = `${texts.curatedRange}: `;
  return (
    label +
    text
      .replace(label, '')
      .replace(/^:{1,2}/, '')
      .replace(/;$/, '')
  );
}
