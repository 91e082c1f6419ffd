/*
 * Collects the questionnaires under their ids and builds the requested one in one language. The
 * keys of `forms` are the ids, and `FormId` follows from them.
 */
import type { MedicalFormDefinition } from '../../src/assistant';
import { inLanguage } from '../demo/texts';
import { Refusal } from '../http/refusal';
import { admission } from './admission';
import { afterVisit } from './after-visit';
import { beforeVisit } from './before-visit';
import type { DemoForm } from './form';
import { headache } from './headache';
import { medicalHistory } from './medical-history';
import { search } from './search';

export const forms = {
  headache,
  'before-visit': beforeVisit,
  'medical-history': medicalHistory,
  admission,
  'after-visit': afterVisit,
  search,
} satisfies Record<string, DemoForm>;

export type FormId = keyof typeof forms;

export function formIn(language: string, id: unknown): MedicalFormDefinition {
  // Compares with the form's own keys only, so a value that isn't a text, or a name such as
  // "constructor", finds nothing and leads to the 404.
  const form = Object.entries<DemoForm>(forms).find(([known]) => known === id)?.[1];
  if (!form) throw new Refusal(404, 'There is no such form.');
  // Calls `define` anew for each request, because the texts and conditions depend on the language.
  return { formName: inLanguage(form.name, language), ...form.define((value) => inLanguage(value, language)) };
}
