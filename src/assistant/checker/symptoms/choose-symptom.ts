import type { BotRun } from '../bot-run';
import { BotViews } from '../views';
import { BotSymptomSearchViewModel } from './bot-symptom-search-view-model';

/** Adds what the patient finds to `names`. */
export async function chooseSymptom(run: BotRun, names: string[]): Promise<void> {
  const search = new BotSymptomSearchViewModel(run.services);
  await run.visit(BotViews.symptom, search);
  const { chosen } = search;
  // Asked about twice, it would get two answers.
  const known = [...names, ...(run.state.conditionSymptoms ?? [])];
  if (!chosen || known.some((name) => name.toLowerCase() === chosen.toLowerCase())) return;
  run.hasAnswers = true;
  names.push(chosen);
  await run.chat.userBubble(chosen);
}
