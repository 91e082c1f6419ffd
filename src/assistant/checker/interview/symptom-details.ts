/*
 * Asks the detail questions of one symptom in a fixed order and gathers the answers in two forms:
 * ids by field in `symptomInfo`, and questions with their answers in `factDetails`. `KINDS`
 * decides the order and the look of a question, and `ASK` picks buttons or a carousel by the kind
 * of answer. Each question waits for the answer to the one before.
 */
import { texts } from '../../../localization';
import type { DetailQuestion, DetailType, SymptomInfo } from '../../model/bot-protocol';
import type { BotDetail } from '../../model/bot-summary';
import { inLanguage } from '../../model/language-map';
import type { BotRun } from '../bot-run';
import { ChoiceCarouselViewModel } from './choice-carousel-view-model';

type Field = Exclude<keyof SymptomInfo, 'period' | 'severity'>;

/** Types of questions about a symptom, in the order in which they are asked. `field` is where the answer is stored. */
const KINDS: { type: DetailType; field: Field; isSplit: boolean; defaultLabel?: () => string }[] = [
  { type: 'location', field: 'locations', isSplit: false, defaultLabel: () => texts.cantSay },
  { type: 'preceded', field: 'preceded', isSplit: true },
  { type: 'after', field: 'after', isSplit: true },
  { type: 'progress', field: 'progress', isSplit: false },
  { type: 'spread', field: 'spread', isSplit: true },
  { type: 'worse', field: 'worsening', isSplit: true },
  { type: 'relieve', field: 'relieving', isSplit: true },
];

export interface SymptomDetails {
  symptomInfo: Pick<SymptomInfo, Field>;
  factDetails: BotDetail[];
}

/** Asks what else the service wants to know of a symptom, such as where it hurts and what makes it worse. */
export async function askDetails(run: BotRun, questions: DetailQuestion[] = []): Promise<SymptomDetails> {
  const details: SymptomDetails = { symptomInfo: {}, factDetails: [] };
  for (const { defaultLabel, field, isSplit, type } of KINDS) {
    const question = questions.find((one) => one.type === type);
    // A question that wasn't sent, or that has no facts to choose from, is skipped and leaves its
    // field unset.
    if (!question?.facts?.length) continue;
    const ask = ASK[question.answer];
    if (!ask) {
      run.services.reports.trackError(`unexpected answer type: ${question.answer}`);
      // Answers to earlier questions are dropped too, so the caller never gets half of the
      // details.
      return { symptomInfo: {}, factDetails: [] };
    }
    const { answer, symptoms } = await ask(run, question, isSplit, defaultLabel?.());
    details.factDetails.push({ question: question.name, answer, symptoms });
    details.symptomInfo[field] = symptoms;
  }
  return details;
}

type Ask = (
  run: BotRun,
  question: DetailQuestion,
  isSplit: boolean,
  defaultLabel?: string,
) => Promise<Required<Pick<BotDetail, 'answer' | 'symptoms'>>>;

/**
 * `undefined` is part of the type because the kind of answer is data that may hold a value without
 * an entry here.
 */
const ASK: Record<DetailQuestion['answer'], Ask | undefined> = {
  async single({ chat }, { facts, name }) {
    await chat.botBubble(inLanguage(name), 700);
    // The buttons are counted from 1, so a press on the second one gives 2 and takes `facts[1]`.
    const chosen = facts[(await chat.createSelectButtons(facts.map((fact) => inLanguage(fact.name)))) - 1]!;
    // The facts that weren't chosen are not reported as absent, unlike in a carousel.
    return { answer: { present: [chosen.name], absent: [] }, symptoms: chosen.cuis };
  },
  multi: ({ chat }, { facts, name }, isSplit, defaultLabel) =>
    chat.renderCarousel(new ChoiceCarouselViewModel(inLanguage(name), facts, isSplit, defaultLabel)),
};
