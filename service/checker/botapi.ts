/*
 * Checks the requests of the symptom interview and passes them to the functions that conduct it.
 * No state is kept here: the reply contains the interview, and the next request has to bring it
 * back with the patient's answers added to `steps`. A body with `data` begins an interview, and
 * any other body continues one.
 */
import type { BotResponse, BotStart } from '../../src/assistant';
import { demand, filledText, flag, listOf, record, type Shape, shape, text, whole } from '../http/shape';
import { begin, type Interview, nextQuery, outcome } from './interview';

export const gender = shape((value) => value === 'M' || value === 'F', '"M" or "F"');
const codes = listOf(text);

const first = record(
  {
    version: text,
    type: text,
    data: record(
      {
        lang: filledText,
        labs: listOf(record({ loinc: text, value: whole(-9, 9) }, ['loinc', 'value'])),
        symptoms: listOf(filledText),
        isMyself: flag,
        age: whole(0, 130),
        gender,
      },
      ['lang', 'labs', 'symptoms', 'isMyself', 'age', 'gender'],
    ),
  },
  ['version', 'type', 'data'],
);

/**
 * Only `cui` and `period` are required of a positive answer. The other fields depend on what was
 * asked about the symptom.
 */
const answers = {
  cui: text,
  severity: whole(1, 5),
  period: whole(1, 5),
  locations: codes,
  preceded: codes,
  after: codes,
  progress: codes,
  spread: codes,
  worsening: codes,
  relieving: codes,
};
const step = record(
  { positive: listOf(record(answers, ['cui', 'period'])), negative: listOf(record({ cui: text }, ['cui'])) },
  ['positive', 'negative'],
);
/**
 * Accepts any value, so these parts of the interview are passed on as they came.
 */
const unchanged: Shape = () => undefined;
const next = record(
  {
    request: record({ start: unchanged, initialSymptoms: unchanged, steps: listOf(step) }, ['start', 'steps']),
    // `null` is allowed because it has a meaning: the patient goes on with the questions. An
    // object asks for the result instead.
    options: (value, place) => (value === null ? undefined : record({ summaryQuestions: flag })(value, place)),
  },
  ['request', 'options'],
);

export type FirstRequest = { data: BotStart };
export type NextRequest = { request: Interview; options: { summaryQuestions: true } | null };

/** Handles one step of an interview. The first request returns the interview's state, and each later one also returns
 *  the next questions or the result. */
export function answerTo(body: FirstRequest | NextRequest): BotResponse {
  if ('data' in body) {
    demand(first, body, 'botapi');
    return { request: { ...begin(body.data) } };
  }
  demand(next, body, 'botapi');
  const { options, request } = body;
  // The presence of `options` decides, not the value of `summaryQuestions` in it.
  return { request: { ...request }, response: options ? outcome(request) : { nextQuery: nextQuery(request) } };
}
