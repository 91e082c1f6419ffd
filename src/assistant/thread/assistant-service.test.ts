/*
 * Checks when the assistant speaks, how `AssistantService` reacts to the conversation and its
 * buttons, and how a summary card names symptoms. `conversation()` puts a real service between a
 * stub of the thread and fake services, and returns the mocks for the assertions. The stub's
 * `newMessageSaved` hands each new card back to the service through `onCard`, so the welcome gets
 * its texts as on the screen. Opening the symptom checker is only recorded, and a test must call
 * `checker()` to create it and then finish or dispose it. Time stands still unless a test advances
 * it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PatientThreadViewModel, PreparedMessage, ThreadMessage } from '../../messages';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import type { BotViewModel } from '../checker/bot-view-model';
// Loaded here, because loading it during a test would take too long.
import '../checker/bot-view-model';
import type { BotSummary } from '../model/bot-summary';
import { AssistantService } from './assistant-service';
import { summarySymptoms } from './summary-symptoms';
import { isSilent } from './welcome';

const NOW = new Date('2026-06-10T12:00:00Z');
// The pauses between the assistant's texts run on these fake timers, so a test decides when the
// next text appears.
beforeEach(() => void vi.useFakeTimers({ now: NOW }));
afterEach(() => void vi.useRealTimers());

const daysAgo = (days: number) => new Date(NOW.getTime() - days * 86_400_000);

// The limit is 209,600,000 ms: three days are 259,200,000 ms and pass, two days are 172,800,000 ms
// and don't. A missing date counts as 1970, so the silence is long enough at once. A `timeout` of
// 0 also turns off the rule that the assistant doesn't follow itself.
test.each<[string, Partial<Parameters<typeof isSilent>[0]>, boolean]>([
  ['three days after the last message', { lastDate: daysAgo(3) }, true],
  ['not after two', { lastDate: daysAgo(2) }, false],
  ['at once in an empty conversation', { lastDate: daysAgo(0), isEmpty: true }, true],
  ['at once after a payment', { lastDate: undefined }, true],
  ['not after itself', { lastDate: daysAgo(9), isAssistantLast: true }, false],
  ['whenever a test wants it', { lastDate: daysAgo(0), isAssistantLast: true, timeout: 0 }, true],
])('the assistant speaks %s', (_when, facts, expected) => {
  // The row's facts come last, so they replace these defaults.
  expect(isSilent({ now: NOW, isAssistantLast: false, isEmpty: false, ...facts })).toBe(expected);
});

/** Creates a conversation whose doctor has an assistant. By default, its last message is nine days old. */
function conversation({ doctor = {}, isPending = false, lastDate = daysAgo(9) } = {}) {
  const sendMessage = vi.fn(async (data: object) => data);
  const refreshThreadView = vi.fn();
  const showMessage = vi.fn();
  // Says yes to each question, so a failed message is sent again unless a test changes the answer.
  const showConfirmWithOptions = vi.fn().mockResolvedValue(true);
  // Doesn't call the function that it gets for creating the view. `checker` below does that.
  const navigateToView = vi.fn();
  const processVideoCallMessage = vi.fn();
  const services = fakeServices({
    activeProfileService: { getId: () => 'sofie', setId() {} },
    dialogs: { showConfirmWithOptions, showMessage },
    moduleService: { getModuleByName: () => ({ processVideoCallMessage }) as never },
    featureParts: { ready: async () => {} },
    profileService: { profile: async () => null },
    user: { id: 'martha' },
    viewService: { navigateToView },
  });
  // `thread.thread` below holds this same object, because the service reads the doctor from both
  // places.
  const otherParticipant = {
    shareId: 's1',
    displayName: 'Dr. Weber',
    hasAssistant: true,
    isRejected: false,
    ...doctor,
  };
  // An ordinary last message: the conversation is neither empty nor ended by the assistant, so
  // `lastDate` decides about the welcome.
  const old = { _id: 'm1', originalMessage: { _id: 'm1', message: 'Bye' } } as PreparedMessage;
  const thread = {
    getMessageController: () => ({ refreshThreadView, sendMessage }),
    newMessageSaved: vi.fn((originalMessage: ThreadMessage) => {
      const card = { _id: originalMessage._id, originalMessage, otherParticipant } as unknown as PreparedMessage;
      // `assistant` is declared further down. That works because this function runs only after the
      // service exists.
      assistant.onCard(card);
      thread.threadMessages.push(card);
    }),
    otherParticipant,
    paymentService: { isPending },
    scrollToEnd() {},
    thread: { lastMessageDate: lastDate, otherParticipant, shareId: 's1' },
    threadMessages: [old],
    updateWriting: vi.fn(),
    _removeMessage: vi.fn(),
  };
  const assistant = new AssistantService(thread as unknown as PatientThreadViewModel, services);
  // Lists failed attempts too, because the mock records a call before its promise is rejected.
  const sent = () => sendMessage.mock.calls.map(([data]) => data as ThreadMessage & { messageText?: string });
  return {
    assistant,
    // Creates the checker with the function from the latest navigation. `startAssistant` must be
    // called first, but not awaited: it navigates before its first pause, and ends only when the
    // checker does.
    checker: (): Promise<BotViewModel> => navigateToView.mock.lastCall![1](),
    processVideoCallMessage,
    refreshThreadView,
    sendMessage,
    sent,
    showConfirmWithOptions,
    showMessage,
    thread,
  };
}

/**
 * Empty lists are enough, because the service passes the summary on without reading it.
 */
const summary = { present: [], absent: [] } as unknown as BotSummary;

test('the welcome comes once, text by text; meanwhile nobody writes', async () => {
  const { assistant, thread } = conversation();
  assistant.onRead();
  // The second call does nothing, since the service looks for a silence only once per
  // conversation.
  assistant.onRead();
  expect(assistant.blocksWriting()).toBe(true);
  expect(thread.newMessageSaved).toHaveBeenCalledOnce();
  // These are the live objects that the service changes while it types, so `seen` returns the
  // current state at each call.
  const { buttons, messages } = thread.threadMessages.at(-1)!.assistantMessage!;
  const seen = () => messages.map(({ hideMessage, typing }) => (hideMessage ? 'hidden' : typing ? 'typing' : 'said'));
  expect([seen(), buttons.visible]).toEqual([['typing', 'hidden', 'hidden'], false]);
  await vi.advanceTimersByTimeAsync(700);
  expect(seen()).toEqual(['said', 'typing', 'hidden']);
  // Each of the three texts takes 700 ms. After 700 + 1400 = 2100 ms the last one is said, and
  // only then do the buttons appear.
  await vi.advanceTimersByTimeAsync(1400);
  expect([seen(), buttons.visible]).toEqual([['said', 'said', 'said'], true]);
});

test('a welcome that was answered on another device goes, and the patient may write', () => {
  const { assistant, thread } = conversation();
  assistant.onRead();
  const welcome = thread.threadMessages.at(-1)!;
  // A message from the doctor is no answer to the welcome, so writing stays blocked. Only an
  // outgoing message with `assistantMessage` counts.
  assistant.beforeNew([{ isOutgoing: false, message: 'Good morning' } as ThreadMessage]);
  expect(assistant.blocksWriting()).toBe(true);
  assistant.beforeNew([{ isOutgoing: true, assistantMessage: { skip: true } } as ThreadMessage]);
  expect(assistant.blocksWriting()).toBe(false);
  expect(thread._removeMessage).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ _id: welcome._id }));
});

test.each([
  ['a doctor without one', { doctor: { hasAssistant: false } }],
  ['a doctor who has refused', { doctor: { isRejected: true } }],
  ['a payment that is asked for', { isPending: true }],
  ['news of yesterday', { lastDate: daysAgo(1) }],
])('no welcome with %s', (_what, facts) => {
  // A pending payment is checked before the service notes that it has looked, so a later `onRead`
  // can still bring the welcome. After the other silent cases with an assistant, it can't.
  const { assistant, thread } = conversation(facts);
  assistant.onRead();
  expect([thread.newMessageSaved.mock.calls, assistant.blocksWriting()]).toEqual([[], false]);
});

test.each([
  ['a payment that is asked for', { isPending: true }, [['The specialist requested a payment.']]],
  ['a doctor who has refused', { doctor: { isRejected: true } }, []],
])('%s holds the test back', async (_what, facts, said) => {
  const { assistant, showMessage } = conversation(facts);
  // Can be awaited directly, because the service returns before it opens the checker. Otherwise
  // this would wait forever for a result.
  await assistant.members.startAssistant();
  expect(showMessage.mock.calls).toEqual(said);
});

test('the doctor gets the summary once, and only what is missing is sent again', async () => {
  const { assistant, checker, refreshThreadView, sendMessage, sent, showConfirmWithOptions } = conversation();
  assistant.onRead();
  const running = assistant.members.startAssistant();
  const bot = await checker();
  // The first result is for the answered welcome and the second for the summary. The repeated
  // summary then gets the mock's normal success.
  sendMessage.mockResolvedValueOnce({}).mockRejectedValueOnce(new RequestError('No line', 0));
  bot.trigger('assistant-finish', { summary });
  await running;
  expect(showConfirmWithOptions).toHaveBeenCalledExactlyOnceWith({
    message: 'No line',
    confirmButtons: 'Try again,Cancel',
  });
  // The welcome isn't repeated, because each message is tried again on its own. The summary
  // appears twice: the failed attempt and the successful one.
  expect(sent().map(({ assistantMessage, botData }) => [assistantMessage?.skip, botData])).toEqual([
    [true, undefined],
    [undefined, summary],
    [undefined, summary],
  ]);
  expect(assistant.blocksWriting()).toBe(false);
  expect(refreshThreadView).toHaveBeenCalledExactlyOnceWith('s1');
});

test('whoever leaves the test sends nothing, and may write or begin again', async () => {
  const { assistant, checker, sent } = conversation();
  assistant.onRead();
  // The second round shows that leaving the checker also clears the busy state, which would
  // otherwise make `startAssistant` return at once.
  for (let times = 0; times < 2; times++) {
    const running = assistant.members.startAssistant();
    (await checker()).dispose();
    await running;
  }
  expect([sent(), assistant.blocksWriting()]).toEqual([[], false]);
});

test('a doctor who calls during the test can be answered, and only then the test asks', async () => {
  const { assistant, checker, processVideoCallMessage, showConfirmWithOptions } = conversation();
  const originalMessage = { shareId: 's1' } as ThreadMessage;
  const call = { _id: 'call', allowJoinCall: true, otherName: 'Dr. Weber', originalMessage } as PreparedMessage;
  assistant.onRead();
  // The checker isn't open yet, so this call brings no question.
  assistant.afterNew([call]);
  const running = assistant.members.startAssistant();
  // True without waiting, because `startAssistant` sets the state before its first pause.
  expect(assistant.followsMessages()).toBe(true);
  // A call that can't be joined is passed over. Only the next line leads to the one expected
  // question.
  assistant.afterNew([{ ...call, allowJoinCall: false }]);
  assistant.afterNew([call]);
  // `afterNew` doesn't wait for the patient's answer, so the test has to wait for the result.
  await vi.waitFor(() => expect(processVideoCallMessage).toHaveBeenCalledOnce());
  expect(processVideoCallMessage).toHaveBeenCalledWith({ type: 'message', shareId: 's1', messageId: 'call' });
  expect(showConfirmWithOptions).toHaveBeenCalledExactlyOnceWith({
    message: 'Dr. Weber is calling...',
    confirmButtons: 'Start video call,Later',
  });
  (await checker()).dispose();
  await running;
  expect(assistant.followsMessages()).toBe(false);
});

test.each([
  ['tells the doctor, and says goodbye', false, 3],
  ['lets the patient write, also without a line', true, 1],
])('"Skip" %s', async (_what, isOffline, count) => {
  const { assistant, sendMessage, sent } = conversation();
  assistant.onRead();
  // Rejects each attempt. The first failure ends the loop over the messages, which is why only the
  // welcome is tried.
  if (isOffline) sendMessage.mockRejectedValue(new RequestError('No line', 0));
  await assistant.members.skipAssistant();
  const all = [
    { messageText: '', assistantMessage: { welcome: true, skip: true } },
    { messageText: 'Skip', assistantMessage: {} },
    { messageText: '', assistantMessage: { bye: true } },
  ];
  // Compares only the named fields, since the sent messages also contain ids, dates, texts and the
  // doctor.
  expect(sent()).toMatchObject(all.slice(0, count));
  expect(assistant.blocksWriting()).toBe(false);
});

test('the welcome that was answered is on the screen already, and gets the id of the service', () => {
  const { assistant, thread } = conversation();
  assistant.onRead();
  const { assistantMessage } = thread.newMessageSaved.mock.lastCall![0];
  const stored = {
    _id: 'm2',
    shareId: 's1',
    date: '',
    assistantMessage: { ...assistantMessage, skip: true },
  } as ThreadMessage;
  // The card is found by the id inside `assistantMessage`, which stays the same when the message
  // is stored. Its own `_id` then changes to "m2".
  expect([assistant.skip(stored), thread.threadMessages.at(-1)!._id]).toEqual([true, 'm2']);
  // Without `assistantMessage` there is nothing to compare, so the message counts as new.
  expect(assistant.skip({ _id: 'm3', shareId: 's1', date: '' })).toBe(false);
});

test('a card names the first symptoms of many, whatever is missing in a summary', () => {
  // Five names are the first number to be shortened: two stay, and 5 - 2 = 3 are counted. A
  // summary without `present` gives an empty list.
  const of = (...names: string[]) => summarySymptoms({ present: names.map((name) => ({ name, details: [] })) });
  expect([of('a', 'b', 'c', 'd'), of('a', 'b', 'c', 'd', 'e'), summarySymptoms({})]).toEqual([
    ['a', 'b', 'c', 'd'],
    ['a', 'b', 'and 3 more symptoms'],
    [],
  ]);
});
