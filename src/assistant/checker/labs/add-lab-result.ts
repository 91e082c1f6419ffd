/*
 * Opens the laboratory search and records what the patient has picked there. A panel arrives with
 * its results already entered, while the result of a single test is asked for in the chat. Both
 * ways store the results in the state, pass values to the service and append test codes to the
 * caller's `added` list.
 */
import { texts } from '../../../localization';
import { inLanguage } from '../../model/language-map';
import type { BotRun } from '../bot-run';
import LabPanelCard from '../cards/LabPanelCard.vue';
import LabTestCard from '../cards/LabTestCard.vue';
import { BotViews } from '../views';
import type { PanelResult } from './lab-panel-view-model';
import { LabTestSearchViewModel } from './lab-test-search-view-model';
import { type LabTest, resultOf } from './lab-tests';

/** Lets the patient add the result of a laboratory test or panel. */
export async function addLabResult(run: BotRun, added: string[]): Promise<void> {
  const search = new LabTestSearchViewModel(run.services, run.state);
  await run.visit(BotViews.labTest, search);
  const { chosen } = search;
  // The patient has gone back without a choice, so `hasAnswers` and `added` stay as they were.
  if (!chosen) return;
  run.hasAnswers = true;
  if ('panel' in chosen) addPanel(run, chosen, added);
  else await addTest(run, chosen, added);
}

function addPanel({ chat, service, state }: BotRun, result: PanelResult, added: string[]): void {
  chat.showCard(LabPanelCard, { result });
  state.labResults.push(...result.outOfRange);
  state.labResultsInNorm.push(...result.inRange);
  // `values` leaves out the results in range, so those reach the state but neither the service nor
  // `added`.
  service.addLabs(result.values);
  added.push(...result.values.map(({ loinc }) => loinc));
}

async function addTest({ chat, service, state }: BotRun, test: LabTest, added: string[]): Promise<void> {
  added.push(test.loinc);
  await chat.userBubble(inLanguage(test.name));
  await chat.botBubble(texts.botWhatIsLabResult, 500);
  const place = await chat.createSelectButtons(test.options.map(({ name }) => inLanguage(name)));
  // `place` counts from 1.
  const option = test.options[place - 1]!;
  const result = resultOf(test, option);
  (option.optionId === 0 ? state.labResultsInNorm : state.labResults).push(result);
  chat.showCard(LabTestCard, { result });
  // Unlike for a panel, a result in range is sent as well, with the value 0.
  service.addLabs([{ loinc: test.loinc, value: option.optionId }]);
}
