/*
 * Registers one GET route for each kind of record in `sources`, which returns suggestions for the
 * text that a patient is typing. The route builds `fits` from the typed text and the language and
 * hands it to the function for that kind. That function chooses which names to test and what an
 * entry of the reply looks like. The route then cuts the list to the page size.
 */
import { findings } from '../checker/findings';
import { measured, membersOf } from '../checker/lab-lists';
import { allergyNames } from '../demo/suggestions';
import { asTyped, inLanguage, type Text } from '../demo/texts';
import { findItems, labPanels, labTests } from '../labs/catalogue';
import { illnesses, namesOf } from '../records/illnesses';
import { medicines, otherTreatments } from '../records/medicines';
import type { Feature } from '.';

interface Search {
  value?: string;
  language?: string;
  pageSize?: string;
}

type Suggest = (fits: (name: Text) => string | undefined, language: string) => unknown[];

/**
 * Builds a source for a plain list of texts. `fits` returns `undefined` for a name without the
 * typed text, and `?? []` makes `flatMap` drop it.
 */
const names =
  (list: Text[]): Suggest =>
  (fits) =>
    list.flatMap((entry) => fits(entry) ?? []).map((name) => ({ name }));

/** Suggestions while a patient types, by kind of record. `fits` returns a name that contains the typed text, in the
 *  patient's language, or `undefined`. */
const sources: Record<string, Suggest> = {
  // The typed text may occur in either name of the illness. `fits` serves only as a test here,
  // because `namesOf` builds the entry.
  condition: (fits, language) =>
    illnesses
      .filter(({ name, rxName }) => fits(name) || (rxName && fits(rxName)))
      .map((illness) => namesOf(illness, language)),
  symptom: names(Object.values(findings).map(({ name }) => name)),
  treatmentItem: names([...medicines.map(({ name }) => name), ...otherTreatments]),
  allergy: (fits) => allergyNames.flatMap((entry) => fits(entry) ?? []).map((name) => ({ names: [name] })),
  labResults: (fits, language) => findItems((name) => Boolean(fits(name)), language),
  // Panels come before single tests, so a small page size cuts off the tests first.
  botlabtest: (fits) => [
    ...labPanels.flatMap((panel) => {
      const name = fits(panel.name);
      return name ? { isPanel: true, name, tests: membersOf(panel).map((test) => measured(test)) } : [];
    }),
    ...labTests.flatMap((test) => {
      const name = fits(test.longName);
      return name ? measured(test, name) : [];
    }),
  ],
};

export const suggestions: Feature = (app) => {
  // The key becomes part of the address: `symptom` is served at `/api/v1/symptomNameAutoComplete`.
  // Renaming a key therefore moves its route.
  for (const [entity, suggest] of Object.entries(sources))
    app.get<{ Querystring: Search }>(`/api/v1/${entity}NameAutoComplete`, ({ query }) => {
      const { value = '', language = 'en', pageSize = '20' } = query;
      const typed = asTyped(value);
      // Both sides go through `asTyped`, so they are compared in the same form, but the name is
      // returned as written. If `typed` is empty, every name fits.
      const fits = (entry: Text) => {
        const name = inLanguage(entry, language);
        return asTyped(name).includes(typed) ? name : undefined;
      };
      return suggest(fits, language).slice(0, Number(pageSize));
    });
};
