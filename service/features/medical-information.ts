/*
 * Answers two lookups over the illness records: the first goes from the last part of the address
 * to names and codes, the second from one code to a title and a summary. Both choose their texts
 * by the language of the request, and neither changes a record.
 */
import { inLanguage } from '../demo/texts';
import { languageOf } from '../http/languages';
import { lastPart } from '../http/path-values';
import { Refusal } from '../http/refusal';
import { aboutIllnesses } from '../records/about-illnesses';
import { illnesses, illnessesNamed, namesOf } from '../records/illnesses';
import type { Feature } from '.';

const ICD_10_CM = '2.16.840.1.113883.6.90';

type Question = Record<string, string | undefined>;

/** Routes for the catalogue of illnesses, and a stand-in for the public service that describes an illness by its ICD
 *  code. */
export const medicalInformation: Feature = (app) => {
  app.get('/api/v1/conditions/*', (request) => {
    const language = languageOf(request);
    return illnessesNamed(lastPart(request.raw.url!)).map((illness) => ({
      ...namesOf(illness, language),
      icdCodes: illness.codes,
    }));
  });

  app.get<{ Querystring: Question }>('/medical-info/service', (request) => {
    const { query } = request;
    if (query['mainSearchCriteria.v.cs'] !== ICD_10_CM || query.knowledgeResponseType !== 'application/json')
      throw new Refusal(400, 'Only ICD-10-CM codes are known here, and only JSON is answered.');
    const code = query['mainSearchCriteria.v.c'] ?? '';
    const illness = illnesses.find(({ codes }) => codes.includes(code));
    // `Object.hasOwn` keeps a code such as "constructor" from finding a property that every object
    // inherits.
    const about = Object.hasOwn(aboutIllnesses, code) && aboutIllnesses[code];
    // An unknown code is no error: the reply keeps its shape, with an empty `entry` list. Both the
    // illness and its description must exist.
    if (!illness || !about) return { feed: { entry: [] } };
    const language = languageOf(request);
    const [title, summary] = [illness.name, about].map((entry) => ({ _value: inLanguage(entry, language) }));
    return { feed: { entry: [{ title, summary }] } };
  });
};
