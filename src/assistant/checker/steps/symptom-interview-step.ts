import { texts } from '../../../localization';
import { stored } from '../../../shell/storage/keys';
import type { BotConcept, BotRequestStep, BotSuggestion, DetailQuestion, SymptomInfo } from '../../model/bot-protocol';
import { inLanguage } from '../../model/language-map';
import type { BotRun, BotStep } from '../bot-run';
import type { FactRecord } from '../bot-state';
import SymptomCard from '../cards/SymptomCard.vue';
import { inSentence, periods, resolvePeriod, resolveSeverity } from '../display-texts';
import { askDetails } from '../interview/symptom-details';

const PAUSE = 700;
const ROUNDS = 5;

/** Asks the questions of the service: first about the symptoms that the patient has
 *  named, then about others that they may have. */
export const symptomInterviewStep: BotStep = async (run) => {
  const { chat } = run;
  await chat.botBubble(texts.willAskQuestions, PAUSE);
  await chat.botBubble(texts.someMinutes, PAUSE);
  await askInitialSymptoms(run);
  for (let left = stored.symptomStepCount.read() ?? ROUNDS; left > 0; ) left = (await askRound(run)) ?? left - 1;
};

async function askInitialSymptoms(run: BotRun): Promise<void> {
  const { question, service, state } = run;
  const { age, initialSymptoms: symptoms } = state;
  const { gender, isMyself } = question;
  const start = { lang: texts._language, symptoms, isMyself, age, gender };
  const { request } = await run.ask(() => service.botInit(start));
  const positive: BotRequestStep['positive'] = [];
  for (const group of request.initialSymptoms) {
    const present = group.symptoms.filter(({ negStatus }) => negStatus === 0);
    const answers = await askSymptom(run, group.name, present);
    positive.push(...present.map(({ cui }, index) => ({ cui, ...answers[index]! })));
  }
  service.addStep({ positive, negative: [] });
}

/** Asks about other symptoms. Resolves with the number of rounds that follow, if the service defines it. */
async function askRound(run: BotRun): Promise<number | undefined> {
  const { chat, question, service } = run;
  const { nextQuery } = await run.ask(() => service.getSuggestions());
  const { nextStep, suggestions } = nextQuery;
  const step: BotRequestStep = { positive: [], negative: [] };
  if (suggestions.length) {
    await chat.botBubble(question.doYouSymptomsQuestion, PAUSE);
    const named = suggestions.map((suggestion) => ({ ...suggestion, name: inLanguage(suggestion.name) }));
    const { negative, positive } = await chat.askAdditionalSymptoms(named);
    for (const suggestion of positive) step.positive.push(...(await askSuggestion(run, suggestion)));
    step.negative = negative.flatMap(({ cuis }) => cuis.map((cui) => ({ cui })));
  }
  service.addStep(step);
  return nextStep;
}

async function askSuggestion(run: BotRun, suggestion: BotSuggestion & { name: string }) {
  const [answers] = await askSymptom(run, suggestion.name, [suggestion]);
  return suggestion.cuis.map((cui) => ({ cui, ...answers! }));
}

/** Asks about one symptom. The service may divide it into several concepts: severity and
 *  duration are asked once for all of them. */
async function askSymptom(
  run: BotRun,
  symptomName: string,
  concepts: Pick<BotConcept | BotSuggestion, 'askSeverity' | 'details'>[],
): Promise<SymptomInfo[]> {
  if (!concepts.length) return [];
  const { chat, question, state } = run;
  const name = inSentence(symptomName);
  const askGrade = async (asked: string, choices: string[]) => {
    await chat.botBubble(`${asked} ${name}?`, PAUSE);
    return chat.createSelectButtons(choices);
  };
  const severity = concepts[0]!.askSeverity
    ? await askGrade(texts.whatIsSeverity, [1, 2, 3, 4, 5].map(resolveSeverity))
    : undefined;
  const period = await askGrade(question.sinceWhenQuestion, periods());

  const graded = severity === undefined ? {} : { severity: severity - 1 };
  const fact: FactRecord = { symptom: name, period: period - 1, ...graded, details: [] };
  // Added at the front, because `createSummary` uses the first entry of a symptom. If the symptom is asked about twice,
  // this entry has the latest answers.
  state.factDetails.unshift(fact);
  const answers: SymptomInfo[] = [];
  for (const { details } of concepts) {
    const { factDetails, symptomInfo } = await askDetails(run, details as DetailQuestion[] | undefined);
    fact.details.push(...factDetails);
    answers.push({ ...(severity && { severity }), period, ...symptomInfo });
  }
  const text = [resolveSeverity(severity), resolvePeriod(period)].filter(Boolean).map(inSentence).join(' · ');
  chat.showCard(SymptomCard, { name, text });
  return answers;
}
