import { allergyNames, symptomNames } from '../demo/suggestions';
import { inLanguage, type Text } from '../demo/texts';
import { findItems, labTests } from '../labs/catalogue';
import { illnesses, namesOf } from '../records/illnesses';
import { medicines, otherTreatments } from '../records/medicines';
import type { Feature } from '.';

interface Search {
  value?: string;
  language?: string;
  pageSize?: string;
}

type Suggest = (fits: (name: Text) => string | undefined, language: string) => unknown[];

const names =
  (list: Text[]): Suggest =>
  (fits) =>
    list.flatMap((entry) => fits(entry) ?? []).map((name) => ({ name }));

/** In range, low and high: what a person can say of a test without knowing its number. */
const OPTIONS = [0, -1, 1];

/** Suggestions by the name of what is looked for; `fits` answers a name that holds the typed text. */
const sources: Record<string, Suggest> = {
  condition: (fits, language) =>
    illnesses
      .filter(({ name, rxName }) => fits(name) || (rxName && fits(rxName)))
      .map((illness) => namesOf(illness, language)),
  symptom: names(symptomNames),
  treatmentItem: names([...medicines.map(({ name }) => name), ...otherTreatments]),
  allergy: (fits) => allergyNames.flatMap((entry) => fits(entry) ?? []).map((name) => ({ names: [name] })),
  labResults: (fits, language) => findItems((name) => Boolean(fits(name)), language),
  botlabtest: (fits) =>
    labTests.flatMap(({ code, longName }) => {
      const name = fits(longName);
      return name ? { name, tests: [{ loinc: code, options: OPTIONS }] } : [];
    }),
};

export const suggestions: Feature = (app) => {
  for (const [entity, suggest] of Object.entries(sources))
    app.get<{ Querystring: Search }>(`/api/v1/${entity}NameAutoComplete`, ({ query }) => {
      const { value = '', language = 'en', pageSize = '20' } = query;
      const typed = value.trim().toLowerCase();
      const fits = (entry: Text) => {
        const name = inLanguage(entry, language);
        return name.toLowerCase().includes(typed) ? name : undefined;
      };
      return suggest(fits, language).slice(0, Number(pageSize));
    });
};
