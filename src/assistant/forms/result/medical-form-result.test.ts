/*
 * Tests the model of the result screen through the service that opens it, with fakes for dialogs,
 * requests and navigation. `shown` passes a record to `showFilledForm` and takes the view model
 * from the navigation call, so both classes run together. The cases cover hidden answers and
 * emailing, an invalid address, and records that are older or have no answers.
 */
import { expect, test, vi } from 'vitest';
import { fakeServices } from '../../../shell/fake-services';
import { WhiteLabelEventEmitter } from '../../../shell/hooks/white-label-events';
import type { CompletedMedicalForm } from '../../model/completed-form';
import { MedicalFormResultService } from './medical-form-result-service';
import type { MedicalFormResultViewModel } from './medical-form-result-view-model';

/**
 * The last two answers carry one hiding flag each, so that both flags are tested. The time is
 * close to midnight: read as UTC, it would become 3 April in time zones east of UTC.
 */
const form: CompletedMedicalForm = {
  formName: 'Sleep',
  formAnswers: [
    { q: 'Long?', a: 'No' },
    { q: 'Notes', a: 'x', hiddenForPatient: true },
    { q: 'Code', a: 'y', hiddenInPrint: true },
  ],
  patientData: { patientProps: [{ name: 'email', label: '', value: 'a@b.example' }] },
  completedDate: '2024-04-02T23:30:00',
  completedFormId: 'f1',
  completedByPatient: true,
  completedByUserId: 'u1',
};

function shown(record: Partial<CompletedMedicalForm>) {
  const navigateToView = vi.fn();
  const postJSON = vi.fn().mockResolvedValue({});
  const showMessage = vi.fn();
  const services = fakeServices({
    app: { showLoading() {}, hideLoading() {} },
    dialogs: { showMessage },
    reports: { trackError() {} },
    requests: { postJSON },
    viewService: { navigateToView },
  });
  new MedicalFormResultService(services).showFilledForm(record as CompletedMedicalForm);
  // Stays undefined if the service didn't navigate, which the last test relies on.
  const vm = navigateToView.mock.lastCall?.[1] as MedicalFormResultViewModel;
  return { postJSON, showMessage, vm };
}

test('a form is shown and sent without what patients don’t see, and the record stays whole', async () => {
  // A separate copy is needed, because comparing `form` with itself would pass even if the service
  // had changed it.
  const before = structuredClone(form);
  const listen = vi.fn();
  // Must be bound before `shown`, which triggers the event.
  WhiteLabelEventEmitter.Get().bind('medicalForms.beforeShowMedicalForm', listen);
  const { postJSON, showMessage, vm } = shown(form);
  expect(listen.mock.lastCall![0]).toMatchObject({ form: { formName: 'Sleep' } });
  expect([vm.questions, vm.patientProps, vm.completedDate]).toMatchObject([
    [{ q: 'Long?' }],
    [{ label: 'Email' }],
    '02 Apr 2024',
  ]);
  vm.onFormAction({ id: 'action_send_to_email' });
  // Set after the action, because choosing to email clears the address.
  vm.email = ' Me@Example.COM ';
  await vm.sendMail();
  const [path, body] = postJSON.mock.lastCall!;
  expect([path, body.email, body.formData.formAnswers]).toEqual([
    'emailMedicalForm',
    'me@example.com',
    [{ q: 'Long?', a: 'No' }],
  ]);
  expect(showMessage).toHaveBeenLastCalledWith('The document was emailed.', undefined, { title: 'Medical form' });
  expect(form).toEqual(before);
});

test('a wrong address is asked for again', async () => {
  const { postJSON, showMessage, vm } = shown(form);
  vm.email = 'me@';
  await vm.sendMail();
  expect(showMessage).toHaveBeenLastCalledWith('The entered email is invalid');
  // The input is open and empty again, and no request was made.
  expect([vm.isMailOpen, vm.email, postJSON.mock.calls]).toEqual([true, '', []]);
});

test('older records, and those that say nothing', () => {
  const older = { patientAnswers: [{ q: 'Old?', a: 'Yes' }], dateCreated: '2019-01-05T10:00:00.000Z' };
  expect(shown(older).vm).toMatchObject({
    questions: [{ q: 'Old?' }],
    completedDate: '05 Jan 2019',
    formResultTitle: 'Form',
  });
  // Without any answers, the user gets one message and no view opens.
  const { showMessage, vm } = shown({ formName: 'Empty' });
  expect([vm, showMessage.mock.calls.length]).toEqual([undefined, 1]);
});
