/*
 * Checks what starting a form over does to the chat and to the stored progress. `openForm` loads
 * the view model with two questions and a fixed reply to the confirmation. Fake timers stand for
 * the pauses of the chat, so each test decides at which moment the restart happens.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../../shell/fake-services';
import { fakeDevice } from '../fake-device';
import { MedicalFormSavingService } from '../medical-form-saving-service';
import { FillQuestionsViewModel } from './fill-questions-view-model';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function openForm(isSure: boolean) {
  const services = fakeServices({
    dialogs: { showConfirmWithOptions: async () => isSure },
    publicNames: { ofPage() {} },
    storageService: fakeDevice().storageService,
    viewService: { navigateToView() {} } as never,
  });
  const progress = new MedicalFormSavingService(services, 'm1');
  progress.savePatientDetails({ firstName: 'Martha' });
  const vm = new FillQuestionsViewModel(services, progress);
  const questions = ['One?', 'Two?'].map((q) => ({ type: 'freetext', q }));
  vm.load(undefined, { medicalFormData: { formName: '', patientDetails: {}, questions } });
  const said = () => vm.domService.groups.flatMap(({ rows }) => rows.map(({ text }) => text));
  return { progress, said, vm };
}

test('starting over asks everything again, and the run before says nothing more', async () => {
  const { progress, said, vm } = openForm(true);
  await vi.advanceTimersByTimeAsync(300);
  vm.domService.text = 'Yes';
  vm.domService.sendText();
  // The restart comes 100 ms after the answer, within the pause of 300 ms. If the first run went
  // on, "Two?" would appear during the next 1000 ms.
  await vi.advanceTimersByTimeAsync(100);
  await vm.onRestart();
  await vi.advanceTimersByTimeAsync(1000);
  expect(said()).toEqual(['One?']);
  expect(progress.read()).toMatchObject({ personalData: { firstName: 'Martha' }, answeredQuestions: [] });
});

test('who doesn’t mean it keeps the answers, and what is being written', async () => {
  const { progress, said, vm } = openForm(false);
  await vi.advanceTimersByTimeAsync(300);
  vm.domService.text = 'Yes';
  vm.domService.sendText();
  await vi.advanceTimersByTimeAsync(300);
  vm.domService.text = 'Half';
  await vm.onRestart();
  // The text was typed 600 ms after loading. The timer that keeps unsent text runs every 500 ms,
  // so its tick at 1000 ms stores "Half" before this wait ends at 1100 ms.
  await vi.advanceTimersByTimeAsync(500);
  expect(said()).toEqual(['One?', 'Yes', 'Two?']);
  expect(progress.read().begunQuestions).toMatchObject([{ q: 'Two?', a: 'Half' }]);
});
