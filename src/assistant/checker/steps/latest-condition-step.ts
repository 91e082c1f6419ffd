import { parseDate, texts } from '../../../localization';
import { type Condition, shownChildren } from '../../../records';
import type { BotRun, BotStep } from '../bot-run';
import ConditionCard from '../cards/ConditionCard.vue';

/** Looks for the patient's latest condition that has no name yet, and offers to check its symptoms. The patient then
 *  needn't enter them again. */
export const latestConditionStep: BotStep = async (run) => {
  const { chat, question, state } = run;
  if (!question.isMyself) return;
  const condition = await findCondition(run);
  if (!condition) return;
  chat.showCard(ConditionCard, { condition });
  const choice = await chat.createSelectButtons([texts.yesCheckCondition, texts.dontCheckCondition]);
  if (choice === 1) state.conditionSymptoms = condition.symptoms.map(({ name }) => name);
};

async function findCondition(run: BotRun): Promise<Condition | undefined> {
  for (;;)
    try {
      const { condition } = await run.chat.botBubble(lookUp(run), 1000);
      return condition;
    } catch {
      // The error itself can be ignored here. If it is a text, `botBubble` has already shown it to the patient. After
      // any error, `askToTryAgain` tells the patient that the request has failed.
      await run.askToTryAgain();
    }
}

async function lookUp({ myself, purpose }: BotRun): Promise<{ text: string; condition?: Condition }> {
  const conditions = purpose.condition ? [purpose.condition] : await myself.conditions();
  const condition = latestUnnamed(conditions.map(withPresentSymptoms));
  return condition ? { text: texts.checkLatestCondition, condition } : { text: '' };
}

function latestUnnamed(conditions: Condition[]): Condition | undefined {
  const timeOf = ({ dateCreated }: Condition) => parseDate(dateCreated)?.getTime() ?? 0;
  return conditions
    .filter(({ name, symptoms }) => !name && symptoms.length > 0)
    .sort((a, b) => timeOf(b) - timeOf(a))[0];
}

/** Keeps only the symptoms that the patient still has. Each is listed once, as on the condition's own screen. */
const withPresentSymptoms = (condition: Condition): Condition => ({
  ...condition,
  symptoms: shownChildren(condition.symptoms).filter(({ isActive }) => isActive),
});
