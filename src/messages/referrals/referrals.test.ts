/*
 * Tests the fields of a referral's card and the service that answers referrals. The card tests
 * build a message and compare the result of referralCardOf. The service tests share a small
 * simulated server: it holds one message, and settling replaces that message with the outcome
 * chosen by the test. Requests can be made to fail before or after settling, which separates an
 * answer that never arrived from one whose reply was lost.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { DoctorRecord } from '../../doctors';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../model/prepared-message';
import type { Referral } from '../model/referral';
import type { ThreadMessage } from '../model/thread-message';
import { PatientReferralService } from './patient-referral-service';
import { CONSENT, REQUEST, referralCardOf, referralOf } from './referral-card';

// One test replaces the clock, so the real one is restored for the tests that follow.
afterEach(() => vi.useRealTimers());

/**
 * Copies the referral, so changing the message's fields leaves the caller's object alone. The
 * message is a consent request unless `fields` overrides the type.
 */
const message = (referral: Referral, fields: Partial<ThreadMessage> = {}): ThreadMessage => ({
  _id: 'm1',
  shareId: 's1',
  date: '2024-05-02T10:00:00Z',
  systemMessageType: CONSENT,
  customMessageData: { ...referral },
  ...fields,
});

const sent = { isOutgoing: true, systemMessageType: REQUEST };

// The expected objects list only the fields that matter for a case, because toMatchObject ignores
// the others.
test.each<[string, Referral, Partial<ThreadMessage>, object]>([
  ['waits for the patient', { status: 1, note: 'Soon' }, {}, { isPending: true, formattedNote: 'Soon' }],
  ['hides its note', { status: 1, note: 'Soon', shouldHideNote: true }, {}, { formattedNote: undefined }],
  ['was accepted', { status: 3 }, {}, { isPending: false, isAccepted: true, viewPersonButtonVisible: true }],
  [
    'was declined with a reason',
    { status: 2, declineReason: 'Too far' },
    { isOutgoing: true },
    { isRejected: true, shouldShowDeclineReason: true, viewPersonButtonVisible: false },
  ],
  ['of the own side was declined', { status: 2 }, sent, { viewPersonButtonVisible: true }],
  ['was cancelled without a talk', { status: 4 }, sent, { isCanceled: true, viewPersonButtonVisible: false }],
  ['waits for approval', { status: 5 }, {}, { isAwaiting: true, viewPersonButtonVisible: false }],
])('a request that %s', (_case, referral, fields, expected) => {
  expect(referralCardOf(message(referral, fields))).toMatchObject(expected);
});

// The clock stands at 23 December 2026. With only the year, the age is 2026 - 1990 = 36. With the
// whole date, the birthday is one day away, so the age is still 35. The incomplete date gives no
// age although birthYear is present.
test.each<[string, Referral['patient'], string]>([
  ['only the year', { sex: 2, birthYear: 1990 }, 'Female · 36'],
  ['a whole date', { birthDate: { day: 24, month: 12, year: 1990 } }, '35'],
  ['a date without a day', { sex: 2, birthDate: { month: 12, year: 1990 }, birthYear: 1990 }, 'Female'],
])('a patient with %s', (_case, patient, text) => {
  // Months count from 0 here, so 11 is December.
  vi.useFakeTimers({ now: new Date(2026, 11, 23) });
  expect(referralCardOf(message({ patient }, { systemMessageType: REQUEST }))?.person.detailsText).toBe(text);
});

/** Opens a conversation with one request for consent. After the patient has accepted or declined, the service returns
 *  `outcome`. */
function open(outcome: Referral) {
  const original = message({ status: 1, referralConsentId: 'c1', patient: { shareId: 's2' } });
  const card = { _id: 'm1', originalMessage: original, messageIndex: 0 } as PreparedMessage;
  const thread = {
    isInFront: () => true,
    thread: { originalShare: { childId: 'sofie' } },
    threadMessages: [card],
    trigger() {},
    _refreshMessageUI: vi.fn((old: PreparedMessage, originalMessage: ThreadMessage) => {
      // Puts a new card into the list, as a redraw would. The `card` that a test holds keeps its
      // old message, so the service must look up the current one by its id.
      thread.threadMessages = [{ ...old, originalMessage }];
    }),
  };
  // The message as the server has it. It stays pending until settle is called.
  let stored = original;
  // The reply names the conversation only by `_id`, so the service has to fall back from the
  // missing shareId to reach 's1'.
  const settle = () => {
    stored = message(outcome);
    return { thread: { _id: 's1' } };
  };
  const post = vi.fn(async (_path: string, _body: object) => settle());
  const getOne = vi.fn(async () => stored);
  const showMessage = vi.fn();
  const refreshThreadView = vi.fn(async () => {});
  const openThread = vi.fn(async () => {});
  // Conversations by doctor and child, with keys such as 'kalin of sofie'. An undefined child
  // joins as an empty text, which gives 'kalin of '.
  const connected: Record<string, string> = {};
  const services = fakeServices({
    dialogs: { showMessage },
    doctorService: {
      findConnectedDoctor: async (...of) => {
        const shareId = connected[of.join(' of ')];
        return shareId ? ({ shareId } as DoctorRecord) : undefined;
      },
    },
    messageController: {
      messageService: { updateCachedMessage: () => undefined } as never,
      // Returns the id it was asked for, so the argument of openThread reveals which conversation
      // the service chose.
      findThread: async (shareId) => ({ shareId }) as never,
      openThread,
      refreshThreadView,
    },
    navigation: { guardSlowPromise: async (work) => void (await work) },
    reports: { trackError() {} },
    requests: { postJSON: post as never },
    server: { message: { getOne } } as never,
  });
  const service = new PatientReferralService(thread as unknown as PatientThreadViewModel, services);
  // Fills card.referral. Without it the service would ignore an answer.
  service.onCard(card);
  // Gives the data of the latest redraw, or undefined if the card was never redrawn.
  const shown = () => thread._refreshMessageUI.mock.lastCall?.[1].customMessageData;
  return {
    card,
    connected,
    getOne,
    openThread,
    original,
    post,
    refreshThreadView,
    service,
    settle,
    showMessage,
    shown,
    thread,
  };
}

test('declining takes a reason along, and the stored message stays as it was until the server has changed it', async () => {
  const { card, original, post, refreshThreadView, service, shown } = open({ status: 2, declineReason: 'Too far' });
  const before = structuredClone(original);
  service.openRejectReferralMenu(card);
  card.referral!.declineReason = ' Too far ';
  // The second call finds isSending already set and returns, so only one request is posted.
  await Promise.all([service.rejectReferral(card), service.rejectReferral(card)]);
  // The reason is written into a copy of the message, so the original must be unchanged.
  expect(original).toEqual(before);
  expect(post.mock.calls).toEqual([
    [
      'declineReferralConsentRequest',
      expect.objectContaining({ referralConsentId: 'c1', tempPatientShareId: 's2', declineReason: 'Too far' }),
      { addPrivateKey: true },
    ],
  ]);
  expect(refreshThreadView).toHaveBeenCalledWith('s1', { forceRefreshThread: true });
  expect(shown()).toEqual({ status: 2, declineReason: 'Too far' });
});

const offline = new RequestError('offline', 0);

test('an answer that did not arrive can be given again; one that did is not asked for twice', async () => {
  const { card, getOne, post, service, settle, showMessage, shown } = open({ status: 3 });
  post.mockRejectedValueOnce(offline);
  await service.acceptReferral(card);
  // The failure is shown once, and isSending is false again, which lets the patient retry. The
  // card wasn't redrawn.
  expect([showMessage.mock.calls.length, card.referral?.isSending, shown()]).toEqual([1, false, undefined]);
  post.mockImplementationOnce(async () => {
    // Set up only during the post, after the status check has passed, so the failure hits the
    // reload of the card.
    getOne.mockRejectedValueOnce(offline);
    return settle();
  });
  await service.acceptReferral(card);
  // The id 'c1' is in the original message but not in the outcome { status: 3 }. Its presence
  // proves that the card shows the locally recorded decision.
  expect(shown()).toMatchObject({ status: 3, referralConsentId: 'c1' });
});

test('an answer counts though its reply got lost; what another device has answered stays', async () => {
  const lost = open({ status: 3 });
  lost.post.mockImplementationOnce(async () => {
    // The server stores the answer before the error is thrown. The service then finds the wanted
    // status there and treats the answer as sent, so no dialog appears.
    lost.settle();
    throw offline;
  });
  await lost.service.acceptReferral(lost.card);
  expect([lost.showMessage.mock.calls, lost.shown()]).toEqual([[], { status: 3 }]);

  const late = open({ status: 2 });
  // The referral is already declined when the patient accepts. The status check refuses before
  // anything is posted, and the reloaded card shows status 2.
  late.settle();
  await late.service.acceptReferral(late.card);
  expect(late.post).not.toHaveBeenCalled();
  expect(late.showMessage).toHaveBeenCalledWith(new RequestError(texts.answeredElsewhere, 400));
  expect(late.shown()).toEqual({ status: 2 });
});

test('an answer given on another device changes its card, and no other', async () => {
  const { getOne, service, settle, shown } = open({ status: 3 });
  settle();
  const answer = (referralConsentId: string) =>
    message({ referralConsentId }, { _id: 'm2', systemMessageType: 'referralConsentResponseMessage' });
  service.beforeNew([answer('other')]);
  expect(getOne).not.toHaveBeenCalled();
  service.beforeNew([answer('c1')]);
  // beforeNew doesn't return the promise of its reload, so the test polls until the card has
  // changed.
  await expect.poll(shown).toEqual({ status: 3 });
});

test('who agrees and looks at once comes to the new conversation, not to the one that was only prepared', async () => {
  const { card, getOne, openThread, post, service, settle } = open({});
  let viewing: Promise<void> | undefined;
  post.mockImplementationOnce(async () => {
    // This read is the reload after the answer. The patient presses the button while it runs, when
    // the card still contains 's2'. Viewing has to wait for the reload, which brings 's3'.
    getOne.mockImplementationOnce(async () => {
      viewing = service.viewReferredPerson(card);
      return message({ status: 3, patient: { shareId: 's3' } });
    });
    return settle();
  });
  await service.acceptReferral(card);
  await viewing;
  expect(openThread).toHaveBeenCalledWith({ shareId: 's3' });
});

test('a conversation that was deleted and begun anew opens from its old referral, too, but only for who waits', async () => {
  const { card, connected, openThread, original, service, thread } = open({});
  // Changes the card's own message, because referralOf returns the stored object.
  Object.assign(referralOf(original), { receivingDoctor: { userId: 'kalin' } });
  // The same doctor has one conversation for the patient and one for the child. The thread belongs
  // to 'sofie', so 'new' must win over both the other entry and the card's own 's2'.
  Object.assign(connected, { 'kalin of ': 'mother’s', 'kalin of sofie': 'new' });
  await service.viewReferredPerson(card);
  // Once the conversation is no longer in front, a second press must not open anything.
  thread.isInFront = () => false;
  await service.viewReferredPerson(card);
  expect(openThread).toHaveBeenCalledExactlyOnceWith({ shareId: 'new' });
});

test('without a conversation to open the user is told', async () => {
  const { card, original, service, showMessage } = open({});
  // With neither a patient nor a receiving doctor in the referral, no conversation id can be
  // found.
  delete referralOf(original).patient;
  await service.viewReferredPerson(card);
  expect(showMessage).toHaveBeenCalledWith(texts.generalError);
});
