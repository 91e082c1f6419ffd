import { texts } from '../../../localization';
import type { LabCatalogItem, LabResultValue, LabSheetScan } from '../../model/lab-results';

/** Test with its value, as screens show it. */
export interface LabRow {
  /** catalogue id; 0 for a test from a lab sheet */
  id: number;
  name: string;
  units: string;
  /** reference range as a text */
  curated: string;
  refs: unknown[];
  itemValue: string;
  /** true if the value was entered inside a panel; the service stores this flag with the value */
  isPanel?: boolean;
  /** true if this test of a scanned panel is selected to be added */
  selected?: boolean;
}

/** Returns the references by which the server finds information about a test. */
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

/** Returns rows for those tests of a panel for which the result has a value. The value may be an empty text. */
export const rowsOfPanel = ({ children = [] }: LabCatalogItem, values: LabResultValue[] = []): LabRow[] =>
  children.flatMap((item) => {
    const held = values.find(({ id }) => id === item.id);
    return held ? { ...rowOfTest(item, held.value), ...(held.isPanel && { isPanel: true }) } : [];
  });

export const rowsOfSheet = ({ values }: LabSheetScan): LabRow[] =>
  values.map(({ name, value }) => ({ ...customRow(name, value), selected: true }));

export const rowsOfCustomPanel = (values: LabResultValue[] = []): LabRow[] =>
  values.map(({ name = '', value }) => customRow(name, value));

/** Converts the rows of a panel to the values that are sent to the service. */
export const valuesOfRows = (rows: LabRow[]): LabResultValue[] =>
  rows.map(({ id, itemValue, isPanel }) => ({
    id,
    value: itemValue,
    ...((isPanel || !itemValue) && { isPanel: true }),
  }));

export const valuesOfCustomRows = (rows: LabRow[]): LabResultValue[] =>
  rows.map(({ itemValue, name }) => ({ id: 0, value: itemValue, name }));

/** Returns a reference range that begins with its label. If the catalogue's text already has the label, the label isn't
 *  repeated. */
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
