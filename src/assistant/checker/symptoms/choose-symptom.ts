import type { BotRun } from '../bot-run';
import { BotViews } from '../views';
import { BotSymptomSearchViewModel } from './bot-symptom-search-view-model';

/** Adds what the patient finds to `names`. */
export async function chooseSymptom(run: BotRun, names: string[]): Promise<void> {
  const search = new BotSymptomSearchViewModel(run.services);
  await run.visit(BotViews.symptom, search);
  // Asked about twice, it would get two answers.
  if (!search.chosen || names.includes(search.chosen)) return;
  run.hasAnswers = true;
  names.push(search.chosen);
  await run.chat.userBubble(search.chosen);
}
