import { texts } from '../../../localization';
import type { BotStep } from '../bot-run';
import { chooseSymptom } from '../symptoms/choose-symptom';

/** Asks for symptoms. The patient must add at least one, unless they are checking a condition that already has
 *  symptoms. */
export const symptomsStep: BotStep = async (run) => {
  const { chat, question, state } = run;
  const { conditionSymptoms } = state;
  const added: string[] = [];
  await chat.botBubble(conditionSymptoms ? texts.addMoreSymptoms : question.symptomQuestion, 300);
  for (;;) {
    const goOn = conditionSymptoms ? [{ text: texts.checkCurrent, keep: true }] : [];
    const choice = await chat.createSelectButtons(
      added.length ? [texts.addAnotherSymp, texts.doneAdding] : [texts.addSymptom, ...goOn],
      false,
    );
    if (choice === 2) break;
    await chooseSymptom(run, added);
  }
  state.initialSymptoms = [...added, ...(conditionSymptoms ?? [])];
};
