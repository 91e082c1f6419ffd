/*
 * Lets the patient add laboratory results one after another; whether `tests` has entries decides
 * which pair of buttons `createSelectButtons` offers next.
 */
import { texts } from '../../../localization';
import type { BotStep } from '../bot-run';
import { addLabResult } from '../labs/add-lab-result';

export const labResultsStep: BotStep = async (run) => {
  const { chat } = run;
  const tests: string[] = [];
  await chat.botBubble(texts.doYouWantToAddLabResults, 700);
  for (;;) {
    const choice = await chat.createSelectButtons(
      tests.length ? [texts.addMoreLabResults, texts.doneLabResults] : [texts.yes, { text: texts.no, keep: true }],
      false,
    );
    // In both pairs, the second button ends the step.
    if (choice === 2) return;
    await addLabResult(run, tests);
  }
};
