/*
 * Runs the real `RequestedForms`, with its wizard and its stored progress, against fake services
 * and a fake thread. `conversation` builds one such set, and its `finish` plays the patient who
 * answers and presses the last button. The device's storage is shared by all conversations in a
 * test, so a second conversation behaves like the first one after a reload. The tests follow a
 * request from the start through sending, failure and retry to the mark and the emptied storage.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../../localization';
import type { PatientThreadViewModel } from '../../../messages';
import { fakeServices } from '../../../shell/fake-services';
import { RequestError } from '../../../shell/requests/request-error';
import type { MedicalFormDefinition } from '../../model/medical-form';
import { fakeDevice } from '../fake-device';
import type { FillQuestionsViewModel } from '../questions/fill-questions-view-model';
import { RequestedForms } from './requested-forms';

/**
 * Because `patientDetails.skip` is set, the wizard leaves out the personal details and the first
 * view it opens is the one with the questions. `finish` relies on that.
 */
const definition: MedicalFormDefinition = {
  formName: 'Sleep',
  formOptions: { formTempl: 'clinic' },
  patientDetails: { skip: true },
  questions: [{ type: 'freetext', q: 'How long?' }],
};
/**
 * The check for answers from elsewhere asks for messages from one millisecond before this date,
 * 09:59:59.999, so that the request itself is among them.
 */
const request = {
  _id: 'm1',
  shareId: 's1',
  date: '2026-03-03T10:00:00.000Z',
  customMessageData: { medicalFormId: 'sleep', formRequestingDoctorId: 'd1', messageTemplateId: 'x' },
};

const { storage, storageService } = fakeDevice();
// Progress left by one test would otherwise be found by the next, since they use the same request
// id.
beforeEach(() => storage.clear());

/** Creates a conversation in which a doctor has asked for a form. */
function conversation(sendMessage = vi.fn().mockResolvedValue({}), threadMessages: object[] = []) {
  const postJSON = vi.fn().mockResolvedValue(definition);
  const showMessage = vi.fn();
  const updateThreadMessage = vi.fn();
  const navigateToView = vi.fn();
  const services = fakeServices({
    app: { showLoading() {}, hideLoading() {} },
    dialogs: { showMessage },
    navigation: { goBack() {} },
    publicNames: { ofPage() {} },
    reports: { trackEvent() {} },
    requests: { postJSON },
    storageService,
    user: { id: 'u1' },
    viewService: { navigateToView },
  });
  // By default the service returns the request without a mark and without answers, so it counts as
  // open.
  const getNewThreadMessages = vi.fn().mockResolvedValue([request]);
  const refreshThreadView = vi.fn();
  const thread = {
    getMessageController: () => ({
      messageService: { getNewThreadMessages },
      refreshThreadView,
      sendMessage,
      updateThreadMessage,
    }),
    // `start` asks for this before it loads the form and again before it shows the questions. With
    // false, no questions would appear.
    isInFront: () => true,
    thread: { otherParticipant: { shareId: 's1' }, shareId: 's1' },
    threadMessages,
  } as unknown as PatientThreadViewModel;
  const forms = new RequestedForms(thread, services);

  /** Answers the open question, and presses the last button twice. The second press must not send the answers again. */
  async function finish(answer?: string) {
    // Counted before the button is pressed, so that a second `finish` in the same test waits for a
    // new message and not for the earlier one.
    const sent = sendMessage.mock.calls.length;
    // The last navigation belongs to the latest run, and its second argument is the view model of
    // the questions.
    const { domService } = navigateToView.mock.lastCall![1] as FillQuestionsViewModel;
    await vi.waitUntil(() => domService.isWaiting);
    if (answer) {
      domService.text = answer;
      domService.sendText();
    }
    const button = await vi.waitUntil(() => domService.widget?.props as { press(): void } | undefined);
    button.press();
    button.press();
    // A run whose request was answered elsewhere sends nothing and only marks the request, so
    // either call ends the wait.
    await vi.waitUntil(() => sendMessage.mock.calls.length > sent || updateThreadMessage.mock.calls.length);
    // Waits for what happens after the answers were sent.
    await new Promise((resolve) => setTimeout(resolve));
  }
  return {
    finish,
    forms,
    getNewThreadMessages,
    navigateToView,
    postJSON,
    refreshThreadView,
    sendMessage,
    showMessage,
    updateThreadMessage,
  };
}

test('the answers go to the doctor once, and the request is settled', async () => {
  const { finish, forms, postJSON, sendMessage, updateThreadMessage } = conversation();
  // Two starts in the same turn stand for a double press. The first sets `#isStarting` before it
  // waits for anything, so the second returns and the form is loaded once.
  await Promise.all([forms.start(request), forms.start(request)]);
  expect(postJSON).toHaveBeenCalledExactlyOnceWith('getMedicalForm', {
    medicalFormId: 'sleep',
    originalMessage: request,
  });
  await finish('Six hours');
  expect(sendMessage).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({
      otherParticipant: { shareId: 's1' },
      messageText: '',
      allowEmptyText: true,
      systemMessageType: 'medicalFormCompletedMessage',
      images: [],
      customMessageData: {
        messageTemplateId: 'clinic-completed',
        formName: 'Sleep',
        medicalFormId: 'sleep',
        medicalFormData: expect.objectContaining({
          formAnswers: [{ q: 'How long?', a: 'Six hours' }],
          completedByPatient: true,
          completedByUserId: 'u1',
          formRequestingDoctorId: 'd1',
          completedDate: expect.stringMatching(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d$/),
        }),
      },
    }),
  );
  // `toEqual` also checks that the mark keeps the other data of the request, such as its template.
  const [, update] = updateThreadMessage.mock.lastCall!;
  expect(update.customMessageData).toEqual({ ...request.customMessageData, formSent: true });
  expect(storage.length).toBe(0);
});

test('what could not be sent goes out again as the same record, without another question', async () => {
  const sendMessage = vi.fn().mockRejectedValueOnce(new Error('No line')).mockResolvedValue({});
  const { finish, forms, showMessage, updateThreadMessage } = conversation(sendMessage);
  await forms.start(request);
  await finish('Six hours');
  expect(showMessage).toHaveBeenCalledOnce();
  // A failed attempt must leave the request open, or the patient couldn't start it again.
  expect(updateThreadMessage).not.toHaveBeenCalled();
  await forms.start(request);
  // No answer is given here: the one from the first attempt is still stored, so the run goes
  // straight to the button.
  await finish();
  const [first, second] = sendMessage.mock.calls;
  // The comparison covers `completedFormId` and `completedDate`. Both come from the stored
  // `finish`, which survives as long as the answers stay the same.
  expect(second).toEqual(first);
  expect(storage.length).toBe(0);
});

test('who begins again waits for answers that may still arrive, and sends no second ones', async () => {
  let arrive = () => {};
  // The sending fails for the patient at once, while `settled` stays open until `arrive` is
  // called. The queue of answers has to hold back the next task for that long.
  const settled = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  const sendMessage = vi.fn().mockRejectedValue(new RequestError('too slow', 0, '', true, settled));
  const { finish, forms, getNewThreadMessages, navigateToView, showMessage } = conversation(sendMessage);
  await forms.start(request);
  await finish('Aspirin');
  // Not awaited yet, because this start can't end before `arrive` is called.
  const again = forms.start(request);
  await new Promise((resolve) => setTimeout(resolve));
  const customMessageData = { ...request.customMessageData, formSent: true };
  // Set before `arrive`, because the second start asks for new messages as soon as the queue lets
  // it go on.
  getNewThreadMessages.mockResolvedValue([{ ...request, customMessageData }]);
  arrive();
  await again;
  expect(showMessage).toHaveBeenLastCalledWith(texts.answeredElsewhere);
  // The one call belongs to the first run; the second never got to the questions.
  expect(navigateToView).toHaveBeenCalledOnce();
});

test('a form that has arrived without an answer is settled after a reload', async () => {
  const lost = conversation(vi.fn().mockRejectedValue(new Error('No answer')));
  await lost.forms.start(request);
  await lost.finish('Six hours');
  // The message that seemed to fail contains the id of the completed form. The next conversation
  // lists it among its messages, and `#hasArrived` compares that id with the stored one.
  const [{ customMessageData }] = lost.sendMessage.mock.lastCall!;
  const { forms, postJSON, updateThreadMessage } = conversation(undefined, [
    { originalMessage: { customMessageData } },
  ]);
  await forms.start(request);
  // The request is settled from what is on the device, so the form isn't loaded.
  expect(postJSON).not.toHaveBeenCalled();
  expect(updateThreadMessage).toHaveBeenCalledOnce();
  expect(storage.length).toBe(0);
});

test('a form that can’t be had says so, and can be asked for again', async () => {
  const { forms, navigateToView, postJSON, showMessage } = conversation();
  postJSON.mockRejectedValueOnce('offline');
  await forms.start(request);
  expect([showMessage.mock.lastCall, navigateToView.mock.calls]).toEqual([['offline'], []]);
  // This works only if the failed start has reset `#isStarting`.
  await forms.start(request);
  expect(navigateToView).toHaveBeenCalledOnce();
});

// Covers both ways to notice earlier answers: the request comes back with `formSent`, or it comes
// back unmarked and is followed by answers to the same form, here dated an hour later.
test.each([
  ['marked', { formSent: true }, []],
  [
    'not marked yet',
    {},
    [
      {
        _id: 'a1',
        date: '2026-03-03T11:00:00.000Z',
        customMessageData: { medicalFormId: 'sleep', medicalFormData: {} },
      },
    ],
  ],
])(
  'what another device has answered isn’t sent a second time, and the patient reads so: %s',
  async (_how, mark, answers) => {
    const { finish, forms, getNewThreadMessages, navigateToView, refreshThreadView, sendMessage, showMessage } =
      conversation();
    await forms.start(request);
    const customMessageData = { ...request.customMessageData, ...mark };
    // Changed after the start, so the check before the questions still finds an open request and
    // the one before sending finds the answers.
    getNewThreadMessages.mockResolvedValue([{ ...request, customMessageData }, ...answers]);
    await finish('Six hours');
    // Nothing is sent, the patient sees one message, and the stored progress is gone.
    expect([sendMessage.mock.calls, showMessage.mock.calls.length, storage.length]).toEqual([[], 1, 0]);
    expect(refreshThreadView).toHaveBeenCalledExactlyOnceWith('s1');
    // A new start of the answered form shows a message instead of the questions.
    await forms.start(request);
    expect([navigateToView.mock.calls.length, showMessage.mock.calls.length]).toEqual([1, 2]);
  },
);
