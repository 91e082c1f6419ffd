import type { BotRun } from '../bot-run';
import { BotViews } from '../views';
import { BotSymptomSearchViewModel } from './bot-symptom-search-view-model';

/** Opens the search for a symptom, and adds the chosen one to `names`. */
export async function chooseSymptom(run: BotRun, names: string[]): Promise<void> {
  const search = new BotSymptomSearchViewModel(run.services);
  await run.visit(BotViews.symptom, search);
  const { chosen } = search;
  // A symptom that was added before is ignored, because the interview would ask about it twice.
  const known = [...names, ...(run.state.conditionSymptoms ?? [])];
  if (!chosen || known.some((name) => name.toLowerCase() === chosen.toLowerCase())) return;
  run.hasAnswers = true;
  names.push(chosen);
  await run.chat.userBubble(chosen);
}
