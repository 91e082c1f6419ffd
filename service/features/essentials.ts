/*
 * Checks and saves a person's basic data, and serves fixed lists of tags, insurers and regions.
 * The checking route and the saving route share `problemOf`, so both apply the same rules, but
 * only the saving route writes anything. Problems stay in all languages until a reply picks the
 * one of the request.
 */
import { type Essentials, saveEssentials } from '../accounts';
import { editionPropertyTags, systemPropertyTags } from '../demo/property-tags';
import { inLanguage, text } from '../demo/texts';
import { languageOf } from '../http/languages';
import type { Feature } from '.';
import { birthProblem } from './profile';

const MISSING_NAME = text(
  'Please enter your first and last name.',
  'Bitte geben Sie Ihren Vor- und Nachnamen ein.',
  'Моля, въведете име и фамилия.',
);

/**
 * The names come first: if a name is missing and the birth date is wrong too, only the name is
 * reported. A name of nothing but spaces counts as missing.
 */
const problemOf = ({ firstName, lastName, birthDate }: Essentials) =>
  firstName?.trim() && lastName?.trim() ? birthProblem({ birthDate }) : MISSING_NAME;

/**
 * The spread stands first, so the two system lists win over an edition list with the same key.
 */
const tagLists: Record<string, object[]> = {
  ...editionPropertyTags,
  PatientGenderSystemTag: systemPropertyTags.patientGender,
  SpecialistTitleSystemTag: systemPropertyTags.specialistTitle,
};

const regions = [
  text('Plovdiv', 'Plowdiw', 'Пловдив'),
  text('Sofia', 'Sofia', 'София'),
  text('Varna', 'Varna', 'Варна'),
];

/**
 * Ids follow the position, so "Nordlicht Kasse" is "2". Inserting an insurer before it would
 * change its id.
 */
const insurers = ['Linden Health', 'Nordlicht Kasse', 'Rila Care'].map((name, index) => ({
  id: String(index + 1),
  name,
}));

/** Routes for the data that each person is asked for once, such as name and birth date, and for the lists to choose
 *  from. */
export const essentials: Feature = (app) => {
  app.post<{ Body: Essentials }>('/api/v1/validateEssentials', (request) => {
    const problem = problemOf(request.body);
    return { hasError: Boolean(problem), message: problem ? inLanguage(problem, languageOf(request)) : '' };
  });
  // Here a problem ends with status 400 and nothing is saved, whereas the check above reports it
  // with status 200.
  app.put<{ Body: Essentials }>('/api/v1/essentials', (request, reply) => {
    const problem = problemOf(request.body);
    if (problem) return reply.code(400).send({ hasError: true, message: inLanguage(problem, languageOf(request)) });
    saveEssentials(request.patient, request.body);
    return {};
  });

  app.get<{ Params: { name: string } }>('/api/v1/getAllPropertyTagsByName/:name', ({ params }) => ({
    propertyTags: tagLists[params.name] ?? [],
  }));
  app.get<{ Querystring: { tagParentName?: string } }>('/api/v1/getAllTagsByParentName', ({ query }) => ({
    propertyTags: tagLists[query.tagParentName ?? ''] ?? [],
  }));
  app.get('/api/v1/ordavioInsurances/:location', () => insurers);
  for (const path of ['/api/v1/ordavioRegions', '/api/v1/ordavioRegions/:location'])
    app.get(path, (request) =>
      regions.map((name, index) => ({ id: String(index + 1), name: inLanguage(name, languageOf(request)) })),
    );
};
