/*
 * Tests `MessageDataService` against a service that exists only in memory: `stored` holds its
 * messages and `shares` its connections, and `getWhere`, `getOne` and `postJSON` stand for the
 * requests. The storage and cache classes are the real ones, on top of one `FakeStorage`. Each
 * call of `open` builds new objects over this same storage and data, so a second call behaves like
 * another window or a reloaded page. Tests change the variables of this module while a service is
 * open, and the fakes read them at each call. `beforeEach` restores 300 messages, one connection
 * and an empty storage.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { StoredShare } from '../../doctors';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { CacheService } from '../../shell/storage/cache-service';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { ownedKeys } from '../../shell/storage/keys';
import { StorageService } from '../../shell/storage/storage-service';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadRecord } from '../model/thread-record';
import type { MessageData } from '../rules/new-message-body';
import { MessageDataService, type ThreadsChange } from './message-data-service';
import { ShareThreadService } from './share-thread-service';

/**
 * Has 24 characters like the ids of the service, because `MessageCache.keepOnly` ignores keys of
 * another length. With a shorter `OTHER`, its cache would survive the clean-up that a test below
 * expects.
 */
const KEY = 'a'.repeat(24);
const OTHER = 'b'.repeat(24);
const thread = { shareId: KEY, threadKey: KEY } as ThreadRecord;

/**
 * The number decides everything: message 302 has the id `m302`, is dated 302 minutes after
 * midnight (05:02 UTC), and comes from the patient because 302 is even. A higher number therefore
 * also means a later message. Tests that need a message from the patient rely on the even number
 * or set `isOutgoing` themselves.
 */
const message = (number: number): ThreadMessage => ({
  _id: `m${number}`,
  shareId: KEY,
  date: new Date(Date.UTC(2026, 0, 1, 0, number)).toISOString(),
  message: `Text ${number}`,
  isOutgoing: number % 2 === 0,
});
/**
 * Both ends are included, so `many(201, 300)` makes 100 messages.
 */
const many = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => message(from + index));
/**
 * Keeps undefined as it is, so a missing cache can be told from an empty one.
 */
const ids = (messages?: ThreadMessage[]) => messages?.map(({ _id }) => Number(_id.slice(1)));

/**
 * Must stay sorted from oldest to newest, because `getWhere` only reverses the list and doesn't
 * sort it. Tests therefore push messages with rising numbers.
 */
let stored: ThreadMessage[];
let shares: StoredShare[];
/** Time that the service has sent with its replies. Undefined on phones, because the application can't read the header
 *  with the time there. */
let serviceTime: Date | undefined;
/**
 * Shared by the services that one test opens. What one of them caches, the next one finds.
 */
const storage = new FakeStorage();
let storageService: StorageService;

interface Where {
  shareId?: string;
  date?: { $gt?: Date | string; $lt?: Date | string };
}

/**
 * Imitates the two kinds of query that the tests need: messages of one conversation, between two
 * dates, from either end. Both dates are exclusive, so asking for what is newer than message 300
 * doesn't return message 300 again.
 */
const getWhere = vi.fn(
  async ({ date = {}, shareId }: Where, options: { sort: { order: number }; paging?: { limit: number } }) => {
    const after = date.$gt ? new Date(date.$gt) : new Date(0);
    const before = date.$lt ? new Date(date.$lt) : new Date('2100-01-01');
    const found = stored.filter(
      (one) => one.shareId === shareId && new Date(one.date) > after && new Date(one.date) < before,
    );
    // Reverses before the limit is applied, so a limit of 100 with descending order keeps the
    // newest 100 messages and not the oldest. Without a limit, `slice` gets undefined as its end
    // and returns everything.
    if (options.sort.order < 0) found.reverse();
    return found.slice(0, options.paging?.limit);
  },
);
const getOne = vi.fn(async () => shares[0]);
const postJSON = vi.fn();
const trackError = vi.fn();
const choose = vi.fn(async () => true);

const WAITING = 1;
/** Value of `shareService.version`. */
let version = '1';

/**
 * `beforeEach` doesn't reset this, so a test that sets it to false has to leave it true for the
 * tests after it.
 */
let isFamilyKnown = true;

/**
 * The fakes are functions and getters instead of plain values, so that a test can replace
 * `shares`, `version` or `serviceTime` after the service was opened.
 */
function open(): MessageDataService {
  const services = fakeServices({
    activeProfileService: { getId: () => null, isFamilyKnown: () => isFamilyKnown, isMainProfileActive: () => true },
    casePayments: { choose },
    consultationTimeChecker: { getEnds: () => [] },
    doctorService: {
      isDoctorThread: ({ associatedDoctor }) => associatedDoctor?.status !== WAITING,
      // A connection without `associatedDoctor` gets no details. The test with a connection that
      // can't be understood depends on this.
      prepareDoctorDetails: (share) =>
        (share.associatedDoctor ? { displayName: 'Dr. Weber', doctorId: 'd' } : undefined) as never,
    },
    featureParts: { ready: async () => {} },
    profileService: {
      getAllFamilyMembers: async () => [
        { _id: 'u', displayName: 'Ida Jensen (You)', initials: 'IJ' },
        { _id: 'c1', displayName: 'Leo Jensen (2015)', initials: 'LJ' },
        { _id: 'c2', displayName: 'Leo Jensen (2018)', initials: 'LJ' },
      ],
    },
    reports: { trackError },
    requests: { postJSON },
    server: { message: { getWhere }, share: { getAll: async () => shares, getOne } } as never,
    serviceClock: { now: (unknown) => serviceTime ?? unknown! },
    shareService: {
      getShares: async () => shares,
      getKnownShares: async () => shares,
      sharesValid: () => true,
      // As a plain property, this would keep the value from the time of `open`, and a test
      // couldn't change the version later.
      get version() {
        return version;
      },
      getShare: (id) => shares.find(({ _id }) => _id === id),
      readShare: async (id) => shares.find(({ _id }) => _id === id)!,
      addShare: (share) => share,
      updateShare: async (id, fields) => Object.assign(shares.find(({ _id }) => _id === id)!, fields),
      updateCachedDoctor: (id, fields) =>
        void Object.assign(shares.find(({ _id }) => _id === id)?.associatedDoctor ?? {}, fields),
    },
    page: { storage },
    user: { id: 'u', dates: {}, customData: {} },
  });
  // Points to the storage service of the last call of `open`, so a test must open its service
  // before it reads or writes a draft here.
  storageService = services.storageService = new StorageService(services);
  services.cacheService = new CacheService(services);
  return new MessageDataService(new ShareThreadService(services), services);
}

beforeEach(() => {
  vi.clearAllMocks();
  // `clearAllMocks` only forgets the recorded calls. The reset also removes replies that a test
  // has set for `postJSON`, including unused ones that would otherwise answer the next test.
  postJSON.mockReset();
  storage.clear();
  stored = many(1, 300);
  serviceTime = undefined;
  shares = [{ _id: KEY, associatedDoctor: {} } as StoredShare];
});

// The first loading takes the newest 100 of 300 messages. After the long pause 250 are missing,
// more than fit in one page, and none of them may be left out.
test('a conversation begins with its newest messages, and catches up after a long sleep whatever there is', async () => {
  expect(ids(await open().getNewThreadMessages(thread))).toEqual(ids(many(201, 300)));
  stored = many(1, 550);
  const service = open();
  const both = await Promise.all([service.getNewThreadMessages(thread), service.getNewThreadMessages(thread)]);
  for (const messages of both) expect(ids(messages)).toEqual(ids(many(301, 550)));
  // One request for the first loading, then three for the 250 missing messages (100, 100 and 50).
  // The second of the two simultaneous calls adds no request of its own.
  expect(getWhere).toHaveBeenCalledTimes(4);
  // The cache keeps 100 messages at most when it is opened, so 301 to 450 were returned above but
  // are no longer stored.
  expect(ids(open().getCachedThreadMessages(thread))).toEqual(ids(many(451, 550)));
  expect(await open().getNewThreadMessages(thread)).toEqual([]);
});

// The year of birth in a family member's name is shown only when it is needed. The three rounds
// cover an unknown family, two relatives called Leo Jensen, and the same two after one was renamed
// to Max.
test('conversations about relatives of one name say which of them, until one gets another name', async () => {
  const service = open();
  const share = { associatedDoctor: {}, lastName: 'Jensen' };
  const first = { ...share, _id: 's1', childId: 'c1', firstName: 'Leo' };
  const names = [];
  for (const [firstName, isKnown] of [
    ['Leo', false],
    ['Leo', true],
    ['Max', true],
  ] as const) {
    isFamilyKnown = isKnown;
    shares = [first, { ...share, _id: 's2', childId: 'c2', firstName }] as StoredShare[];
    // Makes `getAllThreads` build the conversations again. Otherwise it could return those of the
    // round before, with their old names.
    service.invalidateThreads();
    names.push(...(await service.getAllThreads()).map(({ patientName }) => patientName));
  }
  expect(names).toEqual([
    ...['Leo Jensen', 'Leo Jensen'],
    ...['Leo Jensen (2015)', 'Leo Jensen (2018)'],
    ...['Leo Jensen', 'Max Jensen'],
  ]);
});

test('a message stored while the conversation is being read is found by who was told of it', async () => {
  const service = open();
  await service.getNewThreadMessages(thread);
  const first = service.getNewThreadMessages(thread);
  // Waits one microtask. Calls at the same moment as the first would share its request, while
  // later ones must get a request that starts after it, because the running one may have missed
  // new data.
  await Promise.resolve();
  stored.push(message(301));
  const told = [service.getNewThreadMessages(thread), service.getNewThreadMessages(thread)];
  // The first request had searched before message 301 was stored, so it finds nothing. The two
  // later calls share the request that follows it, and both find 301.
  expect([await first, ...(await Promise.all(told))].map(ids)).toEqual([[], [301], [301]]);
});

test('what another window has read first is new here all the same, and the device keeps it in order', async () => {
  const [here, there] = [open(), open()];
  await here.getNewThreadMessages(thread);
  // This is the date of message 300. The other window moves the date in the common cache to 303,
  // so only this remembered value still tells what is new in this window.
  const since = here.getCacheDate(thread);
  stored = many(1, 303);
  await there.getNewThreadMessages(thread);
  expect(ids(await here.getNewThreadMessages(thread, since))).toEqual([301, 302, 303]);
  // With null instead of a date, the newest 100 messages are loaded, as in a conversation without
  // a cache.
  expect(ids(await here.getNewThreadMessages(thread, null))).toEqual(ids(many(204, 303)));
  stored = many(1, 304);
  // Message 303 is read a second time here. The cache replaces messages of the same id, so it then
  // holds 204 to 304 once each, and opening it drops 204.
  expect(ids(await there.getNewThreadMessages(thread, new Date(message(302).date)))).toEqual([303, 304]);
  expect(ids(here.getCachedThreadMessages(thread))).toEqual(ids(many(205, 304)));
});

test('a message whose answer comes after what was written later keeps its place', async () => {
  const service = open();
  await service.getNewThreadMessages(thread);
  // The reply for 302 comes before the one for 301. The cache sorts by date at each writing, so
  // 301 still lands before 302. Of the 102 messages, 201 and 202 are then cut off.
  for (const number of [302, 301]) service.addDbMessage(message(number));
  expect(ids(service.getCachedThreadMessages(thread))).toEqual(ids(many(203, 302)));
});

// Storing only message 301 in an emptied cache would make the conversation open without its older
// messages. `MessageCache.merge` therefore writes nothing if the cache has no date, although the
// caller still gets the message.
test('a copy that was lost isn’t begun in the middle', async () => {
  const service = open();
  await service.getNewThreadMessages(thread);
  const since = service.getCacheDate(thread);
  service.invalidateMessagesCache(thread);
  stored = many(1, 301);
  expect(ids(await service.getNewThreadMessages(thread, since))).toEqual([301]);
  expect(service.getCachedThreadMessages(thread)).toBeUndefined();
});

test('only conversations of the list keep their messages on the device', async () => {
  const service = open();
  await service.getNewThreadMessages(thread);
  // Writes directly to the cache, because `OTHER` isn't among the `shares`. This is the state
  // after a conversation has disappeared from the list.
  service.cache.merge(OTHER, many(1, 2));
  await service.getAllThreads();
  expect(service.getCachedThreadMessages(thread)).toHaveLength(100);
  expect(service.getCachedThreadMessages({ shareId: OTHER })).toBeUndefined();
});

test('a connection that can’t be understood leaves the others in the list, and is reported', async () => {
  // Stands first in the list, so the test would also notice if the error stopped the connections
  // after it from being read.
  shares = [{ _id: OTHER } as StoredShare, ...shares];
  expect((await open().getAllThreads()).map(({ _id }) => _id)).toEqual([KEY]);
  expect(trackError).toHaveBeenCalledOnce();
});

const yes = { otherParticipant: { shareId: KEY }, messageText: 'Yes' };
/**
 * Has no text, so only the id of the image can tell one picture message from another.
 */
const picture = (_id: string) => ({ ...yes, messageText: '', images: [{ _id }] as ThreadMessage['images'] });
/**
 * Has no `shareId`, so sending it starts a new conversation. Whether it has arrived is then
 * searched for among the conversations that didn't exist before.
 */
const newCase = { otherParticipant: {}, messageText: 'My knee hurts', caseData: { specialty: 3 } };

interface SendCase {
  what: MessageData;
  /** Message that was sent successfully before the tested one. */
  first?: MessageData;
  /** True if the cache has no messages of the conversation, for example because the storage is full. */
  isUnknown?: boolean;
  /** True if the patient has just sent the same text from another device. */
  isSaidElsewhere?: boolean;
}

// Each row is sent three times: two attempts fail before anything is stored, and the third is
// stored but its reply is lost. The message must be reported as sent only after the third, and
// must be stored once.
test.each<[string, SendCase]>([
  ['a text', { what: yes }],
  ['the same text again', { what: yes, first: yes }],
  ['the same text again, of which the device knows nothing', { what: yes, first: yes, isUnknown: true }],
  ['what another device has just said as well', { what: yes, isSaidElsewhere: true }],
  ['a second picture', { what: picture('two'), first: picture('one') }],
  ['the same picture again', { what: picture('one'), first: picture('one') }],
  ['a case', { what: newCase }],
])('%s without a clear answer reaches the doctor once', async (_case, { what, first, isSaidElsewhere, isUnknown }) => {
  let service = open();
  await service.getNewThreadMessages(thread);
  // Plays the service that stores a message. Case data creates a new connection, here `case1`,
  // because one connection exists already. Other messages go to the conversation in `shareId`. The
  // new id follows from the length of `stored`.
  const store = (_path: string, { caseData: requestData, ...fields }: { caseData?: object; shareId?: string }) => {
    const shareId = requestData ? `case${shares.length}` : fields.shareId!;
    const sent = { ...message(stored.length + 1), ...fields, shareId, isOutgoing: true };
    const share = { _id: shareId, isVemoraRequest: true, requestData, associatedDoctor: {} };
    if (requestData) shares.push(share as StoredShare);
    stored.push(sent);
    return { message: sent, thread: shares.find(({ _id }) => _id === shareId)! };
  };
  postJSON.mockImplementation(async (path, body) => store(path, body));
  if (first) await service.addNewMessage(first);
  // Without a cache and without the service's time, `Arrivals.before` has no date to start from
  // and asks the service for its newest message. The earlier "Yes" is then known, and isn't taken
  // for the new one.
  if (isUnknown) {
    storage.clear();
    service = open();
  }
  if (isSaidElsewhere) {
    stored.push({ ...message(301), message: 'Yes', isOutgoing: true });
    // The clock is 30 seconds past the message from the other device. With the tolerance of 5
    // seconds, the search starts 25 seconds after that message and passes over it, while the
    // patient's own message, dated 302, is found.
    serviceTime = new Date(Date.parse(message(301).date) + 30_000);
  }
  // Counted after the preparations, so the expected id and number of messages also fit the rows
  // that stored something earlier.
  const before = stored.length;
  // Neither attempt stores anything. The call must then fail, because the search for the message
  // finds nothing, or finds only older messages with the same text.
  postJSON.mockRejectedValueOnce(new RequestError('offline', 0)).mockRejectedValueOnce(new RequestError('', 502));
  await expect(service.addNewMessage(what)).rejects.toThrow('offline');
  await expect(service.addNewMessage(what)).rejects.toThrow();
  // This time, the message arrives, but the reply is lost.
  postJSON.mockImplementationOnce(async (path, body) => {
    store(path, body);
    throw new RequestError('', 504);
  });
  expect((await service.addNewMessage(what))._id).toBe(`m${before + 1}`);
  expect(stored).toHaveLength(before + 1);
});

const all = { dataVisibilityType: 1, profileVisible: true } as const;
const none = { dataVisibilityType: 3, profileVisible: false } as const;
const paid = { isPaymentOrder: true, urgent: false };
const free = { isFreeCase: true, isPaymentOrder: false, promoCode: 'FRIEND', urgent: false };

// The columns are: what was changed, the changed fields of the message, the case data of the first
// attempt, the changes to it in the second, the payment expected in `choose`, and whether the
// second call must fail so that the patient is told. A payment is expected just in the rows that
// start with `paid`.
test.each<[string, Partial<MessageData>, object, object, object | undefined, boolean]>([
  ['nothing', {}, paid, {}, paid, false],
  ['the response time', {}, paid, { urgent: true }, { ...paid, urgent: true }, false],
  [
    'the response time, in a form that was opened anew',
    { form: {} },
    paid,
    { urgent: true },
    { ...paid, urgent: true },
    false,
  ],
  ['a code that pays all', {}, paid, free, free, false],
  ['what the doctors see', {}, paid, none, paid, false],
  ['the text, and what the doctors see', { messageText: 'My leg hurts' }, paid, none, paid, true],
  ['the language', {}, paid, { language: 'de' }, paid, true],
  ['a code that has paid all, for money', {}, free, { ...paid, promoCode: undefined }, undefined, true],
  ['the response time of a free case', {}, free, { urgent: true }, undefined, true],
  ['what the doctors see of a free case', {}, free, none, undefined, false],
])('a case has arrived after all, and meanwhile the patient has changed %s', async (...row) => {
  const [, text, before, after, chosen, isTold] = row;
  const service = open();
  const form = {};
  const first = { ...newCase, form, caseData: { ...newCase.caseData, ...all, ...before } };
  // Nothing is stored yet at this point, so the first attempt fails. The case appears only
  // afterwards, and the second attempt has to find it before it sends anything.
  postJSON.mockRejectedValueOnce(new RequestError('', 504));
  await expect(service.addNewMessage(first)).rejects.toThrow();
  // Compares the objects themselves, so a row has to use `paid` and not a copy of it to get a case
  // that still waits for its payment.
  const isWaiting = before === paid;
  const share = { _id: 'case', isVemoraRequest: true, waitPaymentCase: isWaiting, requestUrgent: false, ...all };
  shares.push(Object.assign(share, { associatedDoctor: {}, requestData: { specialty: 3 } }) as never as StoredShare);
  stored.push({ ...message(302), shareId: 'case', message: newCase.messageText });
  const again = service.addNewMessage({ ...first, ...text, caseData: { ...first.caseData, ...after } });
  const result = await again.catch((error) => error);
  expect(result).toMatchObject(isTold ? { record: { _id: 'm302' } } : { _id: 'm302' });
  // Counts both attempts: the one call belongs to the first. A second one would have created a
  // second case.
  expect(postJSON).toHaveBeenCalledOnce();
  expect(choose.mock.calls).toEqual(chosen ? [[share, chosen]] : []);
  // `updateShare` changes this same object, so it shows whether the new visibility was stored.
  // That is expected even in the row where the patient is also told that the text couldn't be
  // changed.
  expect(share).toMatchObject('profileVisible' in after ? none : all);
});

test('a late case for another specialty isn’t taken for the one that was sent since', async () => {
  postJSON.mockImplementationOnce(async () => {
    // Has the same text as `newCase`, but specialty 4 instead of 3. `Arrivals` compares the
    // specialty, so the failed request must still be reported as failed.
    const late = { _id: 'case', isVemoraRequest: true, requestData: { specialty: 4 }, associatedDoctor: {} };
    shares.push(late as StoredShare);
    stored.push({ ...message(302), shareId: 'case', message: newCase.messageText });
    throw new RequestError('no answer', 502);
  });
  await expect(open().addNewMessage(newCase)).rejects.toThrow('no answer');
});

test('a draft that a page before has sent isn’t sent again', async () => {
  await open().getNewThreadMessages(thread);
  stored.push({ ...message(302), message: 'Yes' });
  // The clock is 98 minutes past message 302. For an ordinary message the search would start
  // shortly before this time and miss it. For a draft the clock is ignored, and the search starts
  // at message 300, the newest in the cache.
  serviceTime = new Date(message(400).date);
  expect((await open().addNewMessage({ ...yes, isDraft: true }))._id).toBe('m302');
  expect(postJSON).not.toHaveBeenCalled();
});

test('a message that was seen to arrive can be sent again', async () => {
  const service = open();
  await service.getNewThreadMessages(thread);
  postJSON.mockRejectedValueOnce(new RequestError('offline', 0));
  await expect(service.addNewMessage(yes)).rejects.toThrow('offline');
  const late = { ...message(302), message: 'Yes' };
  stored.push(late);
  // The patient has now seen the late message. If they send "Yes" again, they mean a second one,
  // so 302 no longer proves that the new message has arrived, and `postJSON` must be called.
  service.markShown(await service.getNewThreadMessages(thread));
  postJSON.mockResolvedValueOnce({ message: { ...late, _id: 'm304' }, thread: shares[0] });
  expect((await service.addNewMessage(yes))._id).toBe('m304');
});

test('a message is found by whoever can’t read its conversation at the moment', async () => {
  const service = open();
  await service.getNewThreadMessages(thread);
  postJSON.mockImplementationOnce(async () => {
    stored.push({ ...message(302), message: 'Yes' });
    throw new RequestError('', 504);
  });
  // Only the request for the connection fails. `Arrivals.find` then takes the connection that
  // `shareService` already has, so the message still counts as sent.
  getOne.mockRejectedValueOnce(new RequestError('', 503));
  expect((await service.addNewMessage(yes))._id).toBe('m302');
});

test('a message that is shown before its own answer would be there is no failed one', async () => {
  const service = open();
  await service.getNewThreadMessages(thread);
  const sent = { ...message(302), message: 'Yes' };
  postJSON.mockImplementationOnce(async () => {
    stored.push(sent);
    // The phone wakes up: the conversation loads the message, but the reply to sending it is lost.
    service.markShown(await service.getNewThreadMessages(thread));
    throw new RequestError('offline', 0);
  });
  expect((await service.addNewMessage(yes))._id).toBe('m302');
});

// The columns are the stored draft, the message that is sent, the draft expected afterwards, and
// whether the message was shown before its request failed. The draft may go only if it is the sent
// text itself, apart from spaces around it.
test.each([
  ['goes', 'Yes ', yes, undefined],
  ['stays when more was written behind it', 'Yes, but not today', yes, 'Yes, but not today'],
  ['stays when a document has arrived', 'Yes', { ...picture('one'), form: undefined }, 'Yes'],
  ['stays when it was written after the message was shown', 'Yes', yes, 'Yes', true],
])('a message arrives late, and the text that its conversation keeps %s', async (...row) => {
  const [, text, what, kept, isShown] = row;
  const service = open();
  const draft = storageService.own(ownedKeys.messageDraft, `_${KEY}`);
  draft.write(text);
  await service.getNewThreadMessages(thread);
  postJSON.mockImplementationOnce(async (_path, fields) => {
    stored.push({ ...message(302), ...fields });
    if (isShown) service.markShown(stored);
    throw new RequestError('offline', 0);
  });
  // `what` comes last, so the row with the picture can replace the form with undefined.
  await service.addNewMessage({ form: {}, ...what });
  expect(draft.read()).toBe(kept);
});

test('connections that somebody else has read anew make new conversations', async () => {
  const service = open();
  await service.getAllThreads();
  expect(service.isDataValid()).toBe(true);
  // `sharesValid` still returns true, so the new version alone must make the conversations
  // invalid.
  version = '2';
  expect(service.isDataValid()).toBe(false);
});

test('what was read while the patient saw something else stays unread until they see it', async () => {
  const service = open();
  await service.getAllThreads();
  // All four are first made the doctor's, because `message` gives those with even numbers to the
  // patient. Then one becomes the start of a call and one the patient's own. Neither of these
  // counts as unread.
  const [call, own, text, second] = many(1, 4).map((one) => ({ ...one, isOutgoing: false }));
  Object.assign(call!, { callRequestStart: true });
  Object.assign(own!, { isOutgoing: true });
  const before = { ...thread, lastMessageDate: new Date(0), unreadMessages: 0 };
  expect(service.keepUnread(before, [call!, own!])).toBe(false);
  // The first text is passed twice but counts once, so the next line expects 2 and not 3.
  for (const messages of [[text!], [text!, second!]]) expect(service.keepUnread(before, messages)).toBe(true);
  expect((await service.refreshThread(KEY)).unreadMessages).toBe(2);
  // The service now reports one unread message of its own. It is added to the two that were kept
  // on this device, which makes 3.
  shares[0]!.associatedDoctor!.unreadMessages = 1;
  expect((await service.refreshThread(KEY)).unreadMessages).toBe(3);
  service.invalidateThreads();
  const [listed] = await service.getAllThreads();
  expect([listed!.unreadMessages, service.getUnreadCount()]).toEqual([3, 3]);
  service.markSeen(thread, second!.date);
  service.updateThreadRead(await service.threadService.refreshThread(KEY));
  // The reply to an earlier request arrives last. Its messages were already seen, so they don't count as unread again.
  service.keepUnread({ ...before, unreadMessages: 2 }, [text!, second!]);
  expect((await service.refreshThread(KEY)).unreadMessages).toBe(0);
});

test('an answer that comes late doesn’t mark again what was seen meanwhile', () => {
  const service = open();
  // Seen up to message 301. A record whose last message is 301 is therefore old news and gets no
  // mark, while one that ends with 303 keeps its unread message.
  service.markSeen(thread, message(301).date);
  const marks = [301, 303].map((last) => {
    const associatedDoctor = { lastMessageDate: message(last).date, unreadMessages: 1 };
    return service.addDbThread({ _id: KEY, associatedDoctor } as StoredShare).unreadMessages;
  });
  expect(marks).toEqual([0, 1]);
});

// The numbers are the unread messages before the reading, the last message that the list knew, and
// the unread messages expected afterwards. In the third row, 297 to 300 are new, but 298 and 300
// are the patient's own, so 2 + 2 = 4.
test.each([
  ['all that this device lacks was read on another one', 0, 300, 0],
  ['the newest of it wasn’t', 2, 300, 2],
  ['the doctor has written since', 2, 296, 4],
])('a conversation is read that nobody sees: %s', async (_case, unreadMessages, last, unread) => {
  const service = open();
  const before = { ...thread, lastMessageDate: new Date(message(last).date), unreadMessages };
  await service.getAllThreads();
  shares = [{ _id: KEY, associatedDoctor: { lastMessageText: 'Fresh', unreadMessages: unread } } as StoredShare];
  expect(service.keepUnread(before, await service.getNewThreadMessages(thread))).toBe(last < 300);
  expect(service.threads).toMatchObject([{ lastMessageText: 'Fresh', unreadMessages: unread }]);
});

test('a conversation that is deleted while it is read isn’t back in the list', async () => {
  const service = open();
  await service.getAllThreads();
  const messages = await service.getNewThreadMessages(thread);
  // Deletes the conversation here and on the service after its messages were read. `keepUnread`
  // then gets a record that is no longer listed, and must not add it again.
  [service.threads, shares] = [[], []];
  service.keepUnread({ ...thread, lastMessageDate: null, unreadMessages: 1 }, messages);
  expect(service.threads).toEqual([]);
});

test('a change of a conversation tells what it was before', async () => {
  const service = open();
  const changes: ThreadsChange[] = [];
  service.bind('threadsChanged', (change) => changes.push(change));
  // No list has been loaded yet, so this must not cause an event. The expected changes below begin
  // with the reading of the conversation.
  await service.refreshThread(KEY);
  const [first] = await service.getAllThreads();
  first!.unreadMessages = 3;
  service.updateThreadRead(first!);
  // The conversation is already read, so the second call changes nothing and must not cause
  // another event.
  service.updateThreadRead(first!);
  service.addDbThread({ _id: OTHER, associatedDoctor: {} } as StoredShare);
  // This doctor hasn't answered the patient's request for a connection yet. Such conversations aren't shown in the
  // list, so adding one causes no event.
  service.addDbThread({ _id: 'asked', associatedDoctor: { status: WAITING } } as StoredShare);
  expect(changes.map(({ item, oldItem }) => [item?._id, item?.unreadMessages, oldItem?.unreadMessages])).toEqual([
    [KEY, 0, 3],
    [OTHER, 0, undefined],
  ]);
});
