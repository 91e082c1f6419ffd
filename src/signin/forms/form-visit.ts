import { storedHere } from '../stored-keys';
import type { AnsweredForm } from '../user-data';
import { type Entries, type FormBlock, withInner } from './blocks/form-block';

/** Milliseconds after which unsent form answers are discarded, because somebody else may use the device by then. */
const LONGEST_PAUSE = 30 * 60_000;

/** Answers to forms in this visit, stored in the browser tab so that they survive a reload. */
export interface FormVisit {
  /** time when the visit was last stored, in milliseconds */
  date: number;
  /** from the link to this page: id of the form to fill in, or a token if the form was filled in elsewhere */
  asked: { formId: string; skipToken: string };
  answered: AnsweredForm[];
  /** entries of each form, by the form's id */
  entries: Record<string, Entries>;
}

export function readFormVisit(): Partial<FormVisit> {
  const visit = storedHere.formVisit.read();
  return visit?.date && Date.now() - visit.date < LONGEST_PAUSE ? visit : {};
}

export const noteFormVisit = (news: Partial<FormVisit>): void =>
  storedHere.formVisit.write({ ...readFormVisit(), ...news, date: Date.now() });

export const noteEntries = (formId: string, entries: Entries): void =>
  noteFormVisit({ entries: { ...readFormVisit().entries, [formId]: entries } });

export function readEntries(formId: string, blocks: FormBlock[]): Entries {
  const kept = readFormVisit().entries?.[formId] ?? {};
  const fitting = withInner(blocks).filter(({ id, attributes: { choices } }) => {
    const entry = kept[id];
    if (!Array.isArray(entry)) return entry !== undefined;
    // In another language, the form may no longer offer a chosen value.
    return entry.every((value) => choices?.some((choice) => choice.value === value));
  });
  return Object.fromEntries(fitting.map(({ id }) => [id, kept[id]!]));
}
