/*
 * Collects symptoms and laboratory results in two loops. The first stays with whichever kind the
 * patient adds first, and the second then offers the other kind. `symptoms` and `tests` are shared
 * by both loops, and their lengths decide the buttons and what a choice means.
 */
import { texts } from '../../../localization';
import type { BotRun, BotStep } from '../bot-run';
import { addLabResult } from '../labs/add-lab-result';
import { chooseSymptom } from '../symptoms/choose-symptom';

const PAUSE = 1000;
const DONE = 2;
const CONTINUE = 3;

/** Asks for symptoms or laboratory results. After adding one kind, the patient can also add the other. */
export const symptomsOrLabsStep: BotStep = async (run) => {
  const { chat, state } = run;
  const { conditionSymptoms } = state;
  const symptoms: string[] = [];
  const tests: string[] = [];
  const choose = async (choices: Parameters<typeof chat.createSelectButtons>[0]) => {
    const choice = await chat.createSelectButtons(choices, false);
    await run.untilOnline();
    return choice;
  };

  await chat.botBubble(texts.addSymptomOrTest, PAUSE);
  for (;;) {
    const hasAny = tests.length + symptoms.length > 0;
    const choice = await choose(firstChoices(run, symptoms, tests));
    // `firstChoices` offers a third button only while both lists are empty, so no added entry is
    // lost here.
    if (choice === CONTINUE) {
      state.initialSymptoms = conditionSymptoms ?? [];
      return;
    }
    // Button 2 means "done" only after something was added. In the first menu it is "add lab
    // result", so the choice goes on to the next line.
    if (choice === DONE && hasAny) break;
    if (tests.length || choice === DONE) await addLabResult(run, tests);
    else await chooseSymptom(run, symptoms);
  }

  // Fixed before the loop, because both lists can have entries during it.
  const areLabsLeft = symptoms.length > 0;
  await chat.botBubble(areLabsLeft ? texts.doYouWantToAddLabResults : texts.doYouWantToAddSymptoms, PAUSE);
  for (;;) {
    const addLab = tests.length ? texts.addMoreLabResults : texts.addLabResult;
    const addSymptom = symptoms.length ? texts.addAnotherSymp : texts.addSymptom;
    const add = areLabsLeft ? addLab : addSymptom;
    if ((await choose([add, { text: texts.noProceedForward, keep: true }])) === DONE) break;
    if (areLabsLeft) await addLabResult(run, tests);
    else await chooseSymptom(run, symptoms);
  }
  state.initialSymptoms = [...symptoms, ...(conditionSymptoms ?? [])];
};

function firstChoices({ state }: BotRun, symptoms: string[], tests: string[]) {
  if (tests.length) return [texts.addLabResult, texts.doneAdding];
  if (symptoms.length) return [texts.addAnotherSymp, texts.doneAdding];
  const goOn = state.conditionSymptoms ? [{ text: texts.continue, keep: true }] : [];
  return [texts.addSymptom, texts.addLabResult, ...goOn];
}
