// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
// Imported in advance. Conversations load this module themselves, but the first test would then take too long.
import '.';
import { config } from '../../config';
import type { InstalledProtocol } from '../../doctors';
import { texts } from '../../localization';
import { heldBy, waysOut } from '../../shell/navigation/opened-form';
import { RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { type BenchFacts, benchServices, benchThread } from '../bench/bench-thread';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { ThreadMessage } from '../model/thread-message';

const DAY = 86_400_000;
const HOUR = 3_600_000;
/**
 * A negative time gives a date in the future: `ago(-DAY)` is tomorrow.
 */
const ago = (time: number) => new Date(Date.now() - time).toISOString();

const parts: BenchFacts['parts'] = [
  'ratingService',
  'rejectPaymentFeedback',
  'awayModeService',
  'campaigns',
  'videoRequests',
  'prescriptions',
  'customRequests',
  'coordinators',
  'ownCases',
  'apps',
];

let sent: unknown[];
/**
 * Collects messages of the dialogs and, in the last test, the apps and sections that were opened.
 */
let shown: unknown[];
/**
 * Answer of the simulated server. The stub in `open` looks this variable up at each request, so a
 * test can replace it while a conversation is open.
 */
let postJSON: (path: string, body?: unknown) => Promise<unknown>;

beforeEach(() => {
  [sent, shown] = [[], []];
  postJSON = async () => ({});
});
afterEach(() => void vi.unstubAllGlobals());

/**
 * Opens a conversation with the parts listed above. Services of a test are spread last and replace
 * a default as a whole: a test that passes its own `dialogs` has no `showMessage` unless it
 * supplies one.
 */
function open(facts: BenchFacts): Promise<PatientThreadViewModel> {
  const services = {
    dialogs: { showMessage: async (message: unknown) => void shown.push(message) },
    requests: {
      // Records the request before it is answered, so `sent` contains failed attempts too.
      postJSON: (path: string, body?: unknown) => {
        sent.push([path, body]);
        return postJSON(path, body);
      },
    },
    ...facts.services,
  } as BenchFacts['services'];
  return benchThread(facts, benchServices({ ...facts, parts, services }));
}

const diagnosis = { conclusionType: 'diagnosis', conclusion: '{"name":"Hay fever"}' };
/**
 * Looks the card up anew at each call, because a changed message can get a new card object.
 */
const first = ({ threadMessages }: PatientThreadViewModel) => threadMessages[0]!;

// The rows at 13 and 15 days lie on either side of the age limit for rating. The last two columns
// before the text tell whether stars can be given and whether a given rating can be changed. A
// conclusion that sends the patient to a practice can't be rated even when it is new.
test.each<[string, Partial<ThreadMessage>, boolean, boolean | undefined, string]>([
  ['13 days old', { date: ago(13 * DAY) }, true, false, 'How would you rate Dr. Anna Weber?'],
  ['15 days old', { date: ago(15 * DAY) }, false, false, 'How would you rate Dr. Anna Weber?'],
  ['rated today', { rated: true, rating: 4 }, true, true, 'You rated Dr. Anna Weber'],
  ['rated long ago', { rated: true, rating: 4, date: ago(15 * DAY) }, false, false, 'You rated Dr. Anna Weber'],
  ['sent to a practice', { conclusionType: 'visitDoctor' }, false, false, 'How would you rate Dr. Anna Weber?'],
])('a conclusion %s', async (_name, fields, allowSetRating, allowEditRating, ratingMessage) => {
  const thread = await open({ messages: [{ ...diagnosis, ...fields }] });
  expect(first(thread)).toMatchObject({ allowSetRating, allowEditRating, ratingMessage });
});

test('each card sends its own stars; a rating that failed stays to be sent again', async () => {
  const thread = await open({ messages: [diagnosis, { ...diagnosis, rated: true, rating: 4, ratingText: 'Kind' }] });
  const { ratingService } = thread;
  const [fresh, rated] = thread.threadMessages as [
    (typeof thread.threadMessages)[0],
    (typeof thread.threadMessages)[0],
  ];
  // No stars are chosen yet, so the patient gets a hint and no request goes out.
  await ratingService.submitRating(fresh);
  expect([shown, sent]).toEqual([['Please choose rating from 1 to 5 stars'], []]);

  // A card that is already rated ignores a press on its stars until `onEditRating` opens it. The 4
  // stars that are expected below prove that this press for 1 star changed nothing.
  ratingService.onRatingClick(rated, 1);
  expect(rated.ratingExpanded).toBeFalsy();
  ratingService.onEditRating(rated);
  // Stars on the other card must not leak into the one being edited.
  ratingService.onRatingClick(fresh, 3);
  postJSON = () => Promise.reject(new Error('offline'));
  await ratingService.submitRating(rated);
  // After the failure the form is still open with its stars and text, and `ratingSending` is false
  // again, so the patient can retry.
  expect(rated).toMatchObject({ ratingExpanded: true, ratingSending: false, doctorRating: 4, ratingText: 'Kind' });

  postJSON = async () => ({});
  await ratingService.submitRating(rated);
  // Only the last entry matters, because the failed attempt stands before it in `sent`.
  expect(sent.at(-1)).toEqual([
    'giveRating',
    { doctorId: 'doctor', shareId: undefined, rating: 4, text: 'Kind', messageId: rated._id },
  ]);
  // The 3 stars chosen on `fresh` don't hold the patient back from leaving. Text that isn't sent
  // yet does, as the next lines show, and a successful submit releases the conversation.
  expect(heldBy(thread)).toEqual([]);
  fresh.ratingText = 'Patient';
  expect(heldBy(thread)).toEqual(waysOut);
  await ratingService.submitRating(fresh);
  expect(heldBy(thread)).toEqual([]);
  expect(sent.at(-1)).toMatchObject(['giveRating', { rating: 3, text: 'Patient', messageId: fresh._id }]);
  expect(first(thread)).toMatchObject({ ratingMessage: 'You rated Dr. Anna Weber', originalMessage: { rating: 3 } });
});

// The doctor is away until tomorrow, but in a group `awayModeOf` returns undefined. The
// conversation therefore doesn't count as away, and `holdSend` leaves the message to its caller.
test('in a group a diagnosis is rated for whoever wrote it, and one doctor’s absence isn’t the group’s', async () => {
  const weber = { participantId: 'weber', participantDetails: { name: 'Dr. Weber' } };
  const thread = await open({
    doctor: { awayMode: { untilDate: ago(-DAY) } },
    thread: { isPrivateChat: false, otherName: 'Care team', groupChatParticipants: [weber] as never },
    messages: [{ ...diagnosis, messageSender: { userId: 'weber', isDoctor: true } }],
  });
  // The name comes from the participant whose id matches the sender of the message, not from the
  // conversation's own name, "Care team".
  expect(first(thread).ratingMessage).toBe('How would you rate Dr. Weber?');
  thread.ratingService.onRatingClick(first(thread), 1);
  await thread.ratingService.submitRating(first(thread));
  // The rating must go to `weber`. In a private conversation the same field contains `doctor`.
  expect(sent).toMatchObject([['giveRating', { doctorId: 'weber', rating: 1 }]]);
  expect([thread.isDoctorAway, thread.awayModeService.holdSend({}, () => {})]).toEqual([false, false]);
});

test('a rating that the service has isn’t told as failed because its answer was lost', async () => {
  // The message as the server has it: already rated with 3 stars, the same number that is
  // submitted below. The request is rejected, yet this stored rating makes the submit count as
  // successful and no error is shown.
  const server = { message: { getOne: async () => ({ rated: true, rating: 3 }) } };
  const thread = await open({ messages: [diagnosis], services: { server } as unknown as BenchFacts['services'] });
  thread.ratingService.onRatingClick(first(thread), 3);
  postJSON = () => Promise.reject(new Error('offline'));
  await thread.ratingService.submitRating(first(thread));
  expect([shown, first(thread).ratingMessage]).toEqual([[], 'You rated Dr. Anna Weber']);
});

// The third row is the only one that meets all conditions: 5 stars, inside the phone's
// application, and a profile that wasn't asked before. Each other row breaks one of them.
test.each([
  [3, true, {}, false],
  [5, false, {}, false],
  [5, true, {}, true],
  [4, true, { askedForRating: true }, false],
])(
  'after %s stars, in the phone’s application: %s, with %j, the store is offered: %s',
  async (stars, isPresent, profile, isOpen) => {
    const services = { nativeShell: { isPresent }, profileService: { profile: async () => profile } };
    const { ratingService } = await open({ services: services as BenchFacts['services'] });
    await ratingService.askForAppReview(stars);
    expect(ratingService.storeQuestion.isOpen).toBe(isOpen);
  },
);

// The hours count from now until the doctor is back. With -1 the date has passed, so the message
// goes out without a question. Part hours are rounded up: 0.5 reads as "about one hour" and 5.1 as
// "about 6 hours".
test.each<[string, number, boolean, boolean, string | undefined, string[]]>([
  ['is back', -1, true, false, undefined, ['plain']],
  [
    'takes urgent messages',
    0.5,
    true,
    false,
    'The specialist will be notified in about one hour.',
    ['plain', 'urgent'],
  ],
  ['takes none', 5.1, false, false, 'The specialist will be notified in about 6 hours', ['plain']],
  ['isn’t asked about a case', 5, true, true, undefined, ['plain']],
])('a message to a doctor who %s', async (_name, hours, receiveUrgentMessages, isVemoraRequest, question, answers) => {
  let asked: string | undefined;
  // Presses all buttons in turn, which no patient could do, so that one run shows what each
  // callback sends. A dialog with only one callback adds just "plain".
  const ask = (message: string, yes?: () => void, no?: () => void) => {
    asked = message;
    yes?.();
    no?.();
    return Promise.resolve(true);
  };
  const dialogs: Partial<Services['dialogs']> = {
    showConfirm: ask,
    // Reduces the question to its text, so that both kinds of dialog are recorded in the same way.
    showConfirmWithOptions: ({ message }, yes, no) => ask(message, yes, no),
  };
  const awayMode = { untilDate: new Date(Date.now() + hours * HOUR).toISOString(), receiveUrgentMessages };
  const thread = await open({ doctor: { awayMode }, thread: { isVemoraRequest }, services: { dialogs } });
  const messages: string[] = [];
  // Listens where confirmed messages come out, and notes whether each one is marked as urgent.
  thread.bind('newMessageSend', ({ isUrgent }) => messages.push(isUrgent ? 'urgent' : 'plain'));
  thread.onSend();
  expect(messages).toEqual(answers);
  // Compares the first line only, since the question may have more lines. Without a question,
  // `asked` stays undefined.
  expect(asked?.split('\n')[0]).toBe(question);
  // The state shown in the conversation must agree with the question: away only while the date
  // lies ahead, and not for a case.
  expect(thread.isDoctorAway).toBe(hours > 0 && !isVemoraRequest);
});

test('why a payment was declined is asked once, and only what arrived counts as said', async () => {
  const services = {
    activeProfileService: { getId: () => null, isInFamily: async () => true, setId() {} },
    pageLife: { catchUp: async () => {} },
  };
  const thread = await open({ messages: [{ message: 'Please pay' }], services });
  const { rejectPaymentFeedback: dialog } = thread;
  // Plays one round: a payment is declined, the dialog may open, and reasons are chosen and
  // submitted. Returns whether the question was asked. The dialog must be closed afterwards,
  // whatever the server answered.
  const answer = async (...reasons: string[]) => {
    dialog.showAfterReject(first(thread));
    const wasAsked = dialog.question.isOpen;
    if (wasAsked) {
      dialog.question.reasons = reasons;
      await dialog.submit();
    }
    expect(dialog.question.isOpen).toBe(false);
    return wasAsked;
  };
  // Submitting without a reason sends nothing and doesn't count as an answer, so the next round
  // asks again.
  expect([await answer(), sent]).toEqual([true, []]);
  postJSON = () => Promise.reject(new Error('offline'));
  await answer('notSure');
  // The failure is shown once, and the message isn't marked as answered.
  expect([shown.length, first(thread).originalMessage.rejectFeedback]).toEqual([1, undefined]);
  // If the conversation was deleted on another device, the patient gets a message that says so.
  thread.messageService.hasThread = async () => false;
  // A 404 alone doesn't tell what is gone. Together with `hasThread` returning false it leads to
  // the text about the deleted conversation.
  postJSON = () => Promise.reject(RequestError.of({ status: 404 }));
  await answer('notSure');
  expect(String(shown.at(-1))).toBe(texts.goneElsewhere);
  postJSON = async () => ({});
  await answer('wantVideo', 'tooExpensive');
  const message = expect.objectContaining({ message: 'Please pay' });
  expect(sent.at(-1)).toEqual(['rejectPaymentFeedback', { reasons: ['wantVideo', 'tooExpensive'], message }]);
  // The reasons have arrived by now, so the same message doesn't open the dialog again.
  expect(await answer()).toBe(false);
});

// Pictures form the last bubble, after the texts. With two texts and one picture there are three
// bubbles, so "b" is in the middle. Pictures without a text stand alone as "single".
test.each([
  [['a'], 0, 'a single'],
  [['a', 'b'], 1, 'a first, b middle, images last'],
  [[], 1, 'images single'],
])('a campaign of %j and %s pictures', async (messages, pictures, expected) => {
  const images = Array.from({ length: pictures }, () => ({ _id: '1', date: '', images: [] }));
  const thread = await open({ messages: [{ campaign: { name: 'Heart week', messages }, images }] });
  const bubbles = first(thread).campaignMessages!;
  // The bubble with the pictures has an empty text, which is how it is recognised here.
  expect(bubbles.map(({ groupStatus, text }) => `${text || 'images'} ${groupStatus}`).join(', ')).toBe(expected);
});

test('a case shows that a specialist is looked for, until one has taken it', async () => {
  const thread = await open({
    thread: { isVemoraRequest: true, requestStatus: 1 },
    share: { waitPaymentCase: true },
    messages: [{ isVemoraRequest: true, message: 'My case' }, { message: 'More' }],
  });
  // Messages are listed by their text. The card about the search has none, so its
  // `waitPaymentCase` flag appears instead: true or false while the card is there, and no entry
  // once it is gone.
  const cards = () => thread.threadMessages.map(({ customD, text }) => text || customD?.waitPaymentCase);
  expect(cards()).toEqual(['My case', true, 'More']);
  const { originalShare } = thread.thread!;
  // Passes a new record to `setThread`, as an update from the server would. The payment flag is
  // false in both calls, so only the status differs between them.
  const change = (requestStatus: number) =>
    thread.setThread({ ...thread.thread!, requestStatus, originalShare: { ...originalShare, waitPaymentCase: false } });
  // The status is still 1: the card stays, but no longer waits for a payment.
  change(1);
  expect(cards()).toEqual(['My case', false, 'More']);
  // Status 2 removes the card, and the patient's own messages keep their order.
  change(2);
  expect(cards()).toEqual(['My case', 'More']);
});

test('a video answers all requests for one, a picture none', async () => {
  const thread = await open({ messages: [1, 2].map(() => ({ systemMessageType: 'VideoRequestMessage' })) });
  const answered: [string, object][] = [];
  const updateThreadMessage = async (card: { _id: string }, change: object) => void answered.push([card._id, change]);
  // Replaces the update of messages with a recorder, so the test sees which cards would be changed
  // and how.
  Object.assign(thread.getMessageController(), { updateThreadMessage });
  const document = { _id: '1', date: '', images: [] };
  thread.onImagesAttached([document]);
  expect(answered).toEqual([]);
  // One video among the attachments is enough to answer both requests. The document without a
  // `docType` doesn't get in the way.
  thread.onImagesAttached([document, { ...document, docType: 'file_video' }]);
  const change = { customMessageData: { videoResponseSent: true } };
  expect(answered).toEqual(thread.threadMessages.map(({ _id }) => [_id, change]));
});

test('a video that was sent from another device answers the request here as well', async () => {
  const thread = await open({ messages: [{ systemMessageType: 'VideoRequestMessage' }] });
  const isAnswered = () => Boolean(first(thread).customD?.videoResponseSent);
  // Builds an outgoing message with one attachment of the given type. Inside this test the name
  // hides the list of requests.
  const sent = (docType: string): ThreadMessage => {
    const images = [{ _id: '1', date: '', images: [], docType }];
    return { _id: docType, shareId: 's1', date: ago(0), isOutgoing: true, images };
  };
  // A picture from the other device leaves the request open. Only the video that follows sets
  // `videoResponseSent`.
  thread._beforeNewMessagesReceived([sent('file_image')]);
  expect(isAnswered()).toBe(false);
  thread._beforeNewMessagesReceived([sent('file_video')]);
  expect(isAnswered()).toBe(true);
});

test('prescriptions have the buttons of the edition that fit them', async () => {
  const onClick = vi.fn();
  const prescriptionActions = [{ text: 'Hidden', hidden: () => true }, { text: 'Order', onClick }, { text: 'Broken' }];
  const UIConfig = { conclusionsUIConfig: { prescriptionsUIConfig: { prescriptionActions } } };
  vi.stubGlobal('VemoraPatientApp', { UIConfig });
  const thread = await open({ messages: [{ conclusion: '{"prescription":{"prescriptionNo":"7"}}' }, diagnosis] });
  const [data, other] = thread.threadMessages;
  // "Hidden" is filtered out, while "Broken" stays although it has no `onClick`, because only
  // `hidden` decides what is shown. The diagnosis contains no prescription, so its field isn't set
  // at all.
  expect([data!.prescriptionActions?.map(({ text }) => text), other!.prescriptionActions]).toEqual([
    ['Order', 'Broken'],
    undefined,
  ]);
  // An error in a clinic's script must not stop the conversation.
  prescriptionActions[0]!.hidden = () => {
    throw new Error('of the edition');
  };
  // Stands in for the browser's `reportError`, which receives the error that the script throws.
  const report = vi.fn();
  vi.stubGlobal('reportError', report);
  thread._refreshMessageUI(other);
  thread._refreshMessageUI(data);
  // Both cards survive the refresh. Only one error is reported, because the diagnosis returns
  // before any `hidden` function is called.
  expect([thread.threadMessages.length, report.mock.calls.length]).toEqual([2, 1]);
  // The index refers to the buttons shown on the card, not to the script's own list. "Order" is
  // therefore 0 here, although it is second in the script.
  const press = (index: number) => {
    const button = Object.assign(document.createElement('button'), {});
    Object.assign(button.dataset, { action_index: String(index), action_type: 'prescriptionAction' });
    thread.onMessageCardActionClick({ data: data!, button });
  };
  press(0);
  expect(onClick).toHaveBeenCalledExactlyOnceWith(expect.anything(), data, thread.thread);
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // "Broken" has no `onClick`, so the press ends in a warning instead of an exception.
  press(1);
  expect(warn).toHaveBeenCalledWith('Action or onClick method not found, action index: 1');
});

// Both conditions are needed: the doctor's country must be in the configured list, and the
// patient's own setting must allow it.
test.each([
  ['bg', true, true],
  ['de', true, false],
  ['bg', false, false],
])(
  'a prescription from "%s" goes to a pharmacy, where the patient may (%s): %s',
  async (location, sendToPharmacyEnabled, expected) => {
    config.pharmacyCountries = ['bg'];
    const user = { id: 'patient', customData: { sendToPharmacyEnabled } };
    const thread = await open({ doctor: { location }, services: { user } as BenchFacts['services'] });
    expect(thread.allowSendToPharmacy).toBe(expected);
  },
);

// What matters is whether the list of apps is older than the card that brought an app. A list from
// two days ago can't know a card from yesterday, so its date moves to the card's date. A list from
// today was read after the card and keeps its date, even if it lacks the app.
test.each([
  ['lacks', 2 * DAY, 'is read again'],
  ['has, or had until it was removed,', 0, 'stays'],
])('the profile’s list of apps, which %s one that a doctor has added', async (_list, age, result) => {
  const installedProtocols = ago(age);
  const user = { id: 'patient', customData: {}, dates: { installedProtocols } };
  const card = { date: ago(DAY), customMessageData: { protocols: [{ key: 'diary' }] } };
  await open({ messages: [card, { message: 'Hello' }], services: { user } });
  // The conversation changes the `user` object that was passed in, so the new date can be read
  // from it directly.
  expect(user.dates.installedProtocols).toBe(result === 'stays' ? installedProtocols : card.date);
});

// Blood pressure has a section of its own, while the diary opens as an installed app. In the last
// row the patient has left before the app is found, and nothing may open.
test.each([
  [{ key: 'blood-pressure', tabName: 'x' }, true, 'section bloodPressure'],
  [{ key: 'diary' }, true, 'diary'],
  [{ key: 'diary' }, false, ''],
])('opening the app %j, and waiting for it: %s', async (app, waits, expected) => {
  const findInstalled = async () => {
    // Set during the search, so the conversation goes out of view while the answer is on its way.
    // The check must therefore come after the wait.
    thread.isInFront = () => waits;
    return { _id: app.key } as InstalledProtocol;
  };
  const services = {
    navigation: { guardSlowPromise: async (work: Promise<unknown>) => void (await work) },
    featureParts: { ready: async () => {} },
    protocolService: { findInstalled, openProtocol: async ({ _id }: InstalledProtocol) => void shown.push(_id) },
    sectionService: { goToSection: (section: string) => void shown.push(`section ${section}`) },
  };
  const thread = await open({ services: services as BenchFacts['services'] });
  await thread.openProtocol({ data: { name: 'App', ...app } });
  expect(shown.join(', ')).toBe(expected);
});
