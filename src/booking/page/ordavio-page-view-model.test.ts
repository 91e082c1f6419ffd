/*
 * Plays the booking partner towards an `OrdavioPageViewModel`. `open` creates the model with fake
 * services, `say` hands it a message as if the partner's page had sent it, and the tests then
 * compare the model's flags and address with the `log` of what the application did. Time is
 * simulated, so limits can be checked to the millisecond, and an address changes only if the clock
 * has moved, because it contains a timestamp. `connection` and `hasFamily` are shared by the
 * tests, so a test that changes one sets it back at its end.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import { RawService } from '../../toolkit';
import type { OrdavioPageMessage, PageMessageName } from '../model/page-message';
import { OrdavioPageViewModel, type PageOptions } from './ordavio-page-view-model';

// Has to run before `open`, because the model starts to measure its waiting time as soon as it is
// created.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const connection = { isThere: true };
let hasFamily = false;

/**
 * `homeUrl` is the section's beginning. There the tabs stay visible and the back button isn't
 * handled by the page.
 */
const appointments: Partial<PageOptions> = { persistentSection: 'appointments', homeUrl: '/patient' };

/** Opens a page of the booking partner. `log` collects what the application does in response to it. */
function open(options: Partial<PageOptions> = {}, currentSection: string = options.persistentSection ?? 'search') {
  const log: string[] = [];
  // One object for every lookup, so the tests see how the model changes `hasTabStrip`.
  const view = { hasTabStrip: true };
  let changeSection = (_change: { section: string }) => {};
  const close: (() => void)[] = [];
  const messageService = new (class extends RawService<{ threadsChanged: object }> {})();
  const services = fakeServices({
    activeProfileService: { hasFamilyMembers: () => hasFamily },
    user: { customData: {} } as never,
    priceService: {} as never,
    app: { history: { position: 3 } as never, viewEngine: { find: () => view } as never },
    dialogs: {
      showMessage: (text) => {
        log.push(String(text));
        // The promise stays open until `closeMessage` resolves it, like a message that the patient
        // hasn't closed yet. This separates what happens before closing from what happens after
        // it.
        return new Promise<void>((resolve) => close.push(resolve));
      },
    },
    featureParts: { ready: async () => {} },
    messageController: { messageService } as never,
    links: {
      openLink: (address) => void log.push(address),
      // Marked in the log, so that a test can tell this way of opening an address from `openLink`,
      // which payments use.
      openWrittenLink: (address) => void log.push(`without opener ${address}`),
    },
    moduleService: {
      getModuleByName: ((name: string) => ({
        setPendingRefresh: () => log.push(`${name} anew`),
        showSearchForm: () => log.push('search form'),
      })) as never,
    },
    navigation: { navigate: (address) => void log.push(address) },
    ordavioHelper: { getRedirectUrlWithPath: (path, country, embed) => `redirect ${path} ${country} ${embed}` },
    profileService: {
      bind: () => () => {},
      getAllFamilyMembers: async () => [{ _id: 'martha', displayName: 'Martha Jensen (You)', initials: 'MJ' }],
    },
    sectionService: {
      currentSection,
      bind: ((_name: string, listener: typeof changeSection) => {
        changeSection = listener;
      }) as never,
      switchToSection: (section) => void log.push(`section ${section}`),
    },
    site: { isOnLine: () => connection.isThere },
    verifiedDoctorService: { getCurrentCountry: () => 'bg' },
    viewService: { leave: () => log.push('left') > 0 },
  });
  const vm = new OrdavioPageViewModel(services, { name: 'Booking', startUrl: '/patient', ...options });
  const say = (message: PageMessageName, fields = {}) => vm.onPageMessage({ message, ...fields } as OrdavioPageMessage);
  return {
    vm,
    log,
    messageService,
    say,
    view,
    enter: (section: string) => changeSection({ section }),
    closeMessage: async () => {
      // A booking's message may wait up to 1000 ms for the details of the appointment, so it might
      // not be open any earlier.
      await vi.advanceTimersByTimeAsync(1000);
      // `splice(0)` also empties the list, so a later call doesn't resolve the same messages
      // again.
      for (const resolve of close.splice(0)) resolve();
      // Lets the steps that follow the closed message run before the test goes on.
      await vi.advanceTimersByTimeAsync(0);
    },
  };
}

test('a page is covered until it is there, and then has its title', () => {
  const { vm, say } = open();
  expect(vm.url).toMatch(/^redirect \/patient bg true&timestamp=\d+$/);
  expect(vm.shouldShowHidingLayer()).toBe(true);
  say('ordavioLoading', { start: true });
  say('ordavioLoaded', { url: '/patient/appointments/7' });
  expect(vm).toMatchObject({ showContent: true, showBack: true, title: 'Appointment details' });
});

// The numbers are the milliseconds until the failure shows: 10,000 while nothing is loading, but
// 5000 once a page has announced that it loads.
test.each([
  ['that never says anything', [], 10_000],
  ['that begins and doesn’t end', ['ordavioLoading'], 5000],
  ['that is left for nothing', ['ordavioLoaded', 'ordavioWillUnload'], 10_000],
] as [string, PageMessageName[], number][])('a page %s offers to try again', (_what, messages, patience) => {
  const { vm, say } = open();
  for (const message of messages) say(message);
  vi.advanceTimersByTime(patience - 1);
  expect(vm.showFailed).toBe(false);
  vi.advanceTimersByTime(1);
  expect(vm.showFailed).toBe(true);
  const { url } = vm;
  vm.onReload();
  // A new address is what makes the frame load again.
  expect(vm.url).not.toBe(url);
  say('ordavioLoaded', { url: '/patient' });
  expect(vm).toMatchObject({ showFailed: false, showContent: true });
});

test('who has a family reads for whom was booked', async () => {
  hasFamily = true;
  const { log, say } = open();
  say('ordavioLoaded', { url: '/booking/confirmed' });
  say('ordavioBookingCompleted');
  // No conversation reports the appointment here, so the message comes only after the full second
  // of waiting.
  await vi.advanceTimersByTimeAsync(1000);
  expect(log).toEqual([expect.stringContaining('Martha Jensen')]);
  hasFamily = false;
});

test.each([
  ['before', 0],
  ['after', 300],
])(
  'a booking says with whom, when and where, also when the conversation has heard of it a moment %s',
  async (_what, late) => {
    const { log, messageService, say } = open();
    // Lets the promises from opening the page settle, so that the model already listens to the
    // conversations.
    await vi.advanceTimersByTimeAsync(0);
    const visit = (od_id: string, aptClinic: string) => ({
      aptClinic,
      aptDate: '2030-01-07T10:00:00.000Z',
      aptId: od_id,
      aptInPerson: true,
      od_appointment: { date: '2030-01-07', time: '10:00', datetimeUTC: '2030-01-07T10:00:00.000Z' },
      od_id,
    });
    const threadWith = (...ordavioAppointments: object[]) => ({
      originalShare: { ordavioAppointments },
      otherName: 'Dr. Anna Weber',
      otherParticipant: {},
    });
    const known = visit('1', 'Skin Centre');
    // Appointment 1 is new at this point but belongs to an earlier booking. Loading `/booking` has
    // to make the model forget it, because with two new appointments, 1 and 2, the message would
    // contain no details.
    messageService.trigger('threadsChanged', { item: threadWith(known), oldItem: threadWith() });
    say('ordavioLoaded', { url: '/booking' });
    // Appointment 1 is in both records, so 2 is the only new one.
    const hear = () =>
      messageService.trigger('threadsChanged', {
        item: threadWith(known, visit('2', 'Heart Centre')),
        oldItem: threadWith(known),
      });
    if (!late) hear();
    say('ordavioLoaded', { url: '/booking/confirmed' });
    say('ordavioBookingCompleted');
    if (late) setTimeout(hear, late);
    // At most 300 ms pass, not the full second, so the message must appear as soon as the
    // appointment is known.
    await vi.advanceTimersByTimeAsync(late);
    // The `s` flag lets `.*` run across line breaks between name, time and place.
    expect(log).toEqual([expect.stringMatching(/Anna Weber\n.*7 January.*10:00\n.*Heart Centre/s)]);
  },
);

test('a page that took too long is shown when it comes after all', async () => {
  const { vm, log, say } = open();
  say('ordavioLoading');
  vi.advanceTimersByTime(5000);
  expect(vm.showFailed).toBe(true);
  say('ordavioLoaded', { url: '/booking/confirmed' });
  say('ordavioBookingCompleted');
  await vi.advanceTimersByTimeAsync(1000);
  expect([vm.showFailed, vm.showContent, log.length]).toEqual([false, true, 1]);
});

test('without a connection nobody waits for the page', () => {
  // Set before `open`, so the failure must be there at once, without any time passing.
  connection.isThere = false;
  const { vm, say } = open();
  expect(vm).toMatchObject({ showFailed: true, problem: texts.offlineModeMessage });
  connection.isThere = true;
  vm.onReload();
  say('ordavioLoaded', { url: '/patient' });
  expect(vm).toMatchObject({ showFailed: false, showContent: true });
});

test('a lost session is renewed twice without a question', () => {
  const { vm, log, say } = open();
  const addresses = new Set([vm.url]);
  for (let refusal = 1; refusal <= 2; refusal++) {
    // Without this step the new address would have the same timestamp as the last, and the set
    // would count them as one.
    vi.advanceTimersByTime(50);
    say('ordavioNotAuthorized');
    addresses.add(vm.url);
    expect(vm.showFailed).toBe(false);
  }
  // The first address and one for each of the two renewals.
  expect(addresses.size).toBe(3);
  expect(log).toEqual([]);
  say('ordavioLoaded', { url: '/patient' });
  // The patient learns of the expired session only when a page is there again.
  expect(log).toEqual([expect.stringContaining('session has expired')]);
  // The page that loaded in between doesn't allow further renewals: this third refusal shows the
  // failure and sets the counter back to 0.
  say('ordavioNotAuthorized');
  expect(vm).toMatchObject({ showFailed: true, failedRetries: 0 });
});

test('an error is told once, and the way back from it isn’t news', async () => {
  const { vm, log, say, closeMessage } = open();
  say('ordavioError', { error: 'No such doctor' });
  await closeMessage();
  say('ordavioWillUnload');
  say('ordavioError', { error: 'No such page' });
  // The second error comes up on the way back from the first, so it causes another step back but
  // no message.
  expect(log).toEqual(['No such doctor', '#:back', '#:back']);
  say('ordavioLoading', { start: true });
  say('ordavioLoaded', { url: '/patient' });
  expect(vm).toMatchObject({ showContent: true, navigateBackFromError: false });
});

test('an error in a section that isn’t in front waits for the next visit', () => {
  // The page belongs to the appointments while the patient is in the messages. The error therefore
  // appears only as a failed page, which entering the section clears.
  const { vm, log, say, enter } = open(appointments, 'messages');
  say('ordavioError', { error: 'Closed for tonight' });
  expect(log).toEqual([]);
  expect(vm.showFailed).toBe(true);
  enter('appointments');
  expect(vm.showFailed).toBe(false);
});

test.each([
  ['from elsewhere the patient goes back there', {}, 'search', ['appointments anew', 'left']],
  [
    'from the booking section to the appointments',
    { persistentSection: 'calendars' },
    'calendars',
    ['appointments anew', 'section appointments'],
  ],
  ['in the appointments they are read again', appointments, 'appointments', []],
] as [string, Partial<PageOptions>, string, string[]][])(
  'after a booking %s',
  async (_what, options, section, expected) => {
    const { log, say, closeMessage } = open(options, section);
    say('ordavioBookingCompleted');
    // A repeated report must lead neither to a second message nor to a second way back.
    say('ordavioBookingCompleted');
    await closeMessage();
    expect(log).toEqual([expect.stringContaining('successfully booked'), ...expected]);
  },
);

test('an edition may take a payment, else its page opens; only pages do', () => {
  const { log, say } = open();
  const bus = WhiteLabelEventEmitter.Get();
  say('ordavioPaymentRequested', { paymentUrl: 'https://pay.example/1' });
  // Neither this address nor the `data:` one below is a web page, so both are ignored and don't
  // appear in the log.
  say('ordavioPaymentRequested', { paymentUrl: 'javascript:alert(1)' });
  say('ordavioGoogleCalendar', { url: 'data:text/html,hello' });
  say('ordavioGoogleCalendar', { url: 'https://calendar.example/add' });
  // The listener marks the request object itself. The model sees `handled` there and doesn't open
  // the second payment page.
  bus.bind('ordavio.ordavioPaymentRequested', (request) => Object.assign(request, { handled: true }));
  say('ordavioPaymentRequested', { paymentUrl: 'https://pay.example/2' });
  // The bus isn't one of the services that `open` creates anew, so the listener would remain for
  // later tests.
  bus.events.unbind('ordavio.ordavioPaymentRequested');
  expect(log).toEqual(['https://pay.example/1', 'without opener https://calendar.example/add']);
});

test.each([
  ['/patient', '/patient'],
  ['/patient/appointments/7', '/patient/appointments/7'],
  ['/patient/appointments/7/move', undefined],
  ['/doctor/weber', undefined],
])('where appointments may have changed, %s is read again, but nobody is disturbed', (url, read) => {
  const { vm, say } = open(appointments);
  const before = vm.url;
  vm.readAgain();
  // The page was still loading, so it isn't loaded again.
  expect(vm.url).toBe(before);
  say('ordavioLoaded', { url });
  // Moves the clock so that a page that is read again gets a different timestamp.
  vi.advanceTimersByTime(1);
  vm.readAgain();
  // The simulated clock stands still between the calls, so the exact timestamp can be expected.
  // For the other pages the address must be the old one.
  expect(vm.url).toMatch(read ? `redirect ${read} bg true&timestamp=${Date.now()}` : before);
});

// `start` is false if the patient has moved on within the partner's site since opening it. Outside
// the section, an appointment is then no longer read again.
test.each([
  ['in the section', appointments, true, true],
  ['behind "Manage"', { startUrl: '/patient/appointments/7' }, true, true],
  ['but not once the patient has changed it there', { startUrl: '/patient/appointments/7' }, false, false],
  ['but not where a time is chosen', { startUrl: '/doctor/weber' }, true, false],
])('an appointment that changes elsewhere is read again: %s', async (_where, options, start, isRead) => {
  const { messageService, say, vm } = open(options);
  await vi.advanceTimersByTimeAsync(0);
  say('ordavioLoading', { start });
  say('ordavioLoaded', { url: vm.options.startUrl });
  const thread = (aptDate: string) => ({ originalShare: { ordavioAppointments: [{ aptDate }] } });
  const before = vm.url;
  vi.advanceTimersByTime(1);
  // A conversation can change without its appointment changing. With the same `aptDate` in both
  // records, the page stays as it is.
  messageService.trigger('threadsChanged', { item: thread('10:00'), oldItem: thread('10:00') });
  expect(vm.url).toBe(before);
  messageService.trigger('threadsChanged', { item: thread('11:00'), oldItem: thread('10:00') });
  expect(vm.url !== before).toBe(isRead);
});

test('the way back from an appointment that was read again leads to the list', () => {
  const { vm, say } = open(appointments);
  say('ordavioLoaded', { url: '/patient/appointments/7' });
  vm.readAgain();
  say('ordavioLoaded', { url: '/patient/appointments/7' });
  vm.navigateBack();
  // Reading the appointment again must not make it its own predecessor: the way back goes to
  // `homeUrl`.
  expect(vm.url).toContain('redirect /patient bg');
});

test('whoever has left the page hears nothing more of it', async () => {
  const { vm, log, say, closeMessage } = open();
  say('ordavioBookingCompleted');
  vm.dispose();
  await closeMessage();
  // Drops what was logged up to here, since only what comes after leaving counts.
  log.length = 0;
  for (const message of ['ordavioBookingCompleted', 'ordavioError', 'ordavioStartOver'] as const) say(message);
  say('ordavioGoogleCalendar', { url: 'https://calendar.example/add' });
  // Far longer than the 10,000 ms limit, so a timer that was still running would show the failure.
  vi.advanceTimersByTime(60_000);
  expect(log).toEqual([]);
  expect(vm.showFailed).toBe(false);
});

test('the way back takes the place of the tabs, and leads to the section’s beginning once the browser’s doesn’t', () => {
  const { vm, log, say, view } = open(appointments);
  say('ordavioLoaded', { url: '/patient' });
  expect([view.hasTabStrip, vm.onBackButton()]).toEqual([true, false]);
  say('ordavioLoaded', { url: '/patient/appointments/7' });
  expect([view.hasTabStrip, vm.onBackButton()]).toEqual([false, true]);
  // The single entry comes from the second call of `onBackButton`. The first returned false and
  // left the step to others.
  expect(log).toEqual(['#:back']);
  // The user comes back from another section.
  vm.tryRefresh();
  const { url } = vm;
  vi.advanceTimersByTime(50);
  vm.navigateBack();
  // After `tryRefresh` the way back no longer uses the browser's history, so the log stays the
  // same and the page gets a new address instead.
  expect(log).toEqual(['#:back']);
  expect(vm.url).not.toBe(url);
  // While the section's page loads again, it has no back button, and the tabs are visible.
  vm.reloadOrdavio();
  expect([vm.showBack, view.hasTabStrip]).toEqual([false, true]);
});

test('a page that doesn’t come can be left', () => {
  const { vm, log } = open();
  // Without a `homeUrl` the back button is there even before anything has loaded, so the patient
  // isn't stuck.
  expect(vm.showBack).toBe(true);
  vi.advanceTimersByTime(10_000);
  vm.navigateBack();
  expect(log).toEqual(['left']);
});
