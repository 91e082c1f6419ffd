import { parseDate, texts } from '../../../localization';
import type { Condition } from '../../../records';
import type { BotRun, BotStep } from '../bot-run';
import ConditionCard from '../cards/ConditionCard.vue';

/** Whoever has written down how they feel needn't enter it again. */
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
      // The bot has said why.
      await run.askToTryAgain();
    }
}

/** `text`: what the bot says to it. */
async function lookUp({ myself, purpose }: BotRun): Promise<{ text: string; condition?: Condition }> {
  const condition = purpose.condition ?? latestUnnamed(await myself.conditions());
  return condition && isOpen(condition) ? { text: texts.checkLatestCondition, condition } : { text: '' };
}

function latestUnnamed(conditions: readonly Condition[]): Condition | undefined {
  const timeOf = ({ dateCreated }: Condition) => parseDate(dateCreated)?.getTime() ?? 0;
  return conditions.filter(isOpen).sort((a, b) => timeOf(b) - timeOf(a))[0];
}

const isOpen = ({ name, symptoms }: Condition): boolean => !name && symptoms.length > 0;
