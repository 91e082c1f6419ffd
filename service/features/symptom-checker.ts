/*
 * Serves the dialogue of the symptom checker and two lookups, for common laboratory tests and for
 * names of illnesses. The dialogue route hands its body straight to `answerTo`, while the lookups
 * first pass theirs to `demand` with the shape that they need.
 */
import { answerTo, type FirstRequest, gender, type NextRequest } from '../checker/botapi';
import { commonLabTests } from '../checker/lab-lists';
import { inLanguage } from '../demo/texts';
import { demand, filledText, listOf, record, text } from '../http/shape';
import { illnesses } from '../records/illnesses';
import type { Feature } from '.';

/** Routes of the symptom checker, which asks patients questions and returns possible illnesses. */
export const symptomChecker: Feature = (app) => {
  app.post<{ Body: FirstRequest | NextRequest }>('/api/v1/botapi', ({ body }) => answerTo(body));

  app.post('/api/v1/commonLabTests', ({ body }) => {
    demand(record({ lang: filledText, gender }, ['lang', 'gender']), body, 'commonLabTests');
    return commonLabTests();
  });

  app.post<{ Body: { icd: string[]; lang: string } }>('/api/v1/mapIcds', ({ body }) => {
    demand(record({ icd: listOf(text), lang: filledText }, ['icd', 'lang']), body, 'mapIcds');
    // A code that no illness has is left out, so the reply can be shorter than the request. Each
    // entry repeats its `icd` so that the caller can match them. For a code that several illnesses
    // share, the first one gives the name.
    return body.icd.flatMap((icd) => {
      const illness = illnesses.find((one) => one.codes.includes(icd));
      return illness ? { icd, name: inLanguage(illness.name, body.lang) } : [];
    });
  });
};
