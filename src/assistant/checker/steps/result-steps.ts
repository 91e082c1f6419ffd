/*
 * Ends an interview by turning its answers into a summary. One step lets the patient open it as a
 * result; the other, for an interview that belongs to a thread, passes it to `stage.finish` if
 * they choose to send it. Both get it from `askOutcome`, and both offer a restart.
 */
import { fill, texts } from '../../../localization';
import type { BotSummary } from '../../model/bot-summary';
import type { BotRun, BotStep } from '../bot-run';
import ResultCard from '../cards/ResultCard.vue';
import { createSummary } from '../protocol/create-summary';
import { SymptomSummaryViewModel } from '../results/symptom-summary-view-model';
import { BotViews } from '../views';

/** Offers the result, which is shown in views of its own. Resolves when the patient opens it. */
export const botResultStep: BotStep = async (run) => {
  const { chat, question, services, stage } = run;
  await chat.botBubble(texts.almostDone, 500);
  await chat.botBubble(texts.preparingResults, 500);
  const summary = await askOutcome(run);
  let results: SymptomSummaryViewModel | undefined;
  await new Promise<void>((onSeen) => {
    const onShow = () => {
      // Kept between calls, so that opening the result again reuses the view model and its loaded
      // conditions. While the list is empty, for example after a failed request, each opening
      // loads it again.
      results ??= new SymptomSummaryViewModel(services, summary, question.name);
      if (!results.conditions.length) void results.loadConditions();
      services.viewService.navigateToView(BotViews.result, results);
      // Only the first call has an effect, because a promise resolves once.
      onSeen();
    };
    chat.showCard(ResultCard, { onShow, onRestart: () => stage.restart() });
  });
};

/** Sends the result to the doctor if the patient agrees. */
export const assistantResultStep: BotStep = async (run) => {
  const { chat, purpose, stage } = run;
  const name = purpose.thread!.otherParticipant!.displayName;
  await chat.botBubble(texts.almostDone, 700);
  await chat.botBubble(texts.preparingResults, 700);
  const summary = await askOutcome(run);
  await chat.botBubble(fill(texts.assistantComplete, { name }), 700);
  const choice = await chat.createSelectButtons([texts.send, texts.botStartOver], false);
  if (choice === 1) stage.finish(summary);
  else stage.restart();
};

async function askOutcome(run: BotRun): Promise<BotSummary> {
  const { conditions, summaryQuestions } = await run.ask(() => run.service.getSuggestions({ summaryQuestions: true }));
  return createSummary(run.service, run.state, conditions, summaryQuestions);
}
