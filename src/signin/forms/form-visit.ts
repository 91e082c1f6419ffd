import { storedHere } from '../stored-keys';
import type { AnsweredForm } from '../user-data';
import { type Entries, type FormBlock, withInner } from './blocks/form-block';

/** Nobody knows yet who answers, and the next one at this device may be somebody else. */
const LONGEST_PAUSE = 30 * 60_000;

/** The page may open anew at any moment: phones close what is out of sight, such as this page while somebody looks for
 *  a code in their mails, and another language is another page. The browser tab keeps this until the home page opens, or
 *  somebody opens the link anew. */
export interface FormVisit {
  /** milliseconds; of the last answer */
  date: number;
  /** what the link of this visit asked for */
  asked: { formId: string; skipToken: string };
  answered: AnsweredForm[];
  /** what was typed and chosen, by the id of the form */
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

/** What the form holds when it opens. In another language it may have other choices. */
export function readEntries(formId: string, blocks: FormBlock[]): Entries {
  const kept = readFormVisit().entries?.[formId] ?? {};
  const fitting = withInner(blocks).filter(({ id, attributes: { choices } }) => {
    const entry = kept[id];
    if (!Array.isArray(entry)) return entry !== undefined;
    return entry.every((value) => choices?.some((choice) => choice.value === value));
  });
  return Object.fromEntries(fitting.map(({ id }) => [id, kept[id]!]));
}
