// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { VideoCallReceiver } from '../calls/entry/video-call-receiver';
import type { ThreadMessage, ThreadPart } from '../messages';
import type { AppointmentCard } from '../messages/appointments/appointment-card';
import { PatientThreadViewModel } from '../messages/conversation/patient-thread-view-model';
import type { MessageDataService } from '../messages/data/message-data-service';
import type { ThreadRecord } from '../messages/model/thread-record';
import type { MessageController } from '../messages/section/message-controller';
import { ThreadReader } from '../messages/section/thread-reader';
import { ThreadExtensions } from '../messages/thread-extensions';
import { waitingRoomView } from '../messages/waiting-room/view';
import { WaitingRoomService } from '../messages/waiting-room/waiting-room-service';
import { fakeServices } from '../shell/fake-services';
import type { Services } from '../shell/services';
import { RawService } from '../toolkit';

/**
 * The stubbed appointment service and the waiting room's view model share this one object.
 */
const appointment = { startsAt: new Date() } as AppointmentCard;

/** Opens a conversation with the parts that calls and the waiting room add to it. */
async function open({
  isInRoom,
}: {
  /**
   * Decides whether the page's hash is that of the waiting room, and whether the room's view model
   * gets the appointment.
   */
  isInRoom: boolean;
}): Promise<{ services: Services; thread: PatientThreadViewModel }> {
  const threadExtensions = new ThreadExtensions();
  // Only the appointment part is a stub. The call receiver and the waiting room are the real
  // classes, so the test covers how they work together.
  threadExtensions.add(async () => ({
    appointmentService: { create: () => ({ latestCard: () => appointment }) as ThreadPart },
    videoCallReceiver: { create: (thread, services) => new VideoCallReceiver(thread, services) },
    waitingRoomService: { create: (thread, services) => new WaitingRoomService(thread, services) },
  }));
  // `getJSON` reads `call`, which is declared further down. This works because the function runs
  // only when a test sends a request, after the whole module has been evaluated.
  const services = fakeServices({
    activeProfileService: { setId() {} },
    page: { hash: () => (isInRoom ? waitingRoomView.elementId : '') },
    reports: { trackError: (error) => expect.fail(String(error)) },
    // The service replies that nobody has accepted the call yet.
    requests: { getJSON: (async () => ({ originalMessage: call })) as never, postJSON: (async () => ({})) as never },
    storageService: { own: () => ({ read: () => undefined, write() {}, remove() {} }) as never },
    threadExtensions,
    user: { id: 'patient', customData: {}, getFeatureFlag: async () => undefined },
    viewService: {
      getCurrentViewId: () => undefined,
      getCurrentViewModel: () => undefined,
      // The waiting room counts as bound in all cases, even if the patient isn't in it.
      isBound: (view) => view === waitingRoomView,
      navigateToView: () => ({}) as never,
    },
  });
  const thread = new PatientThreadViewModel(services);
  // Typed as `object` so that the cast to `MessageController` compiles, although the class adds
  // only two methods.
  const controller: object = new (class extends RawService {
    announceThread() {}
    triggerMessagesEvent() {}
  })();
  thread.setMessageService({ readingLimit: 100 } as MessageDataService);
  thread.setMessageController(controller as MessageController);
  const originalShare = { ordavioAppointments: [{ aptId: '1', od_id: '1', aptDate: new Date().toISOString() }] };
  thread.setThread({ shareId: 'share', originalShare, otherParticipant: { originalShare } } as unknown as ThreadRecord);
  await thread.initialize();
  if (isInRoom) thread.waitingRoomService.waitingRoomViewModel.appointment = appointment;
  // Gives the thread a message before the first read, so the responses add to a conversation that
  // isn't empty.
  thread.loadMessages([{ _id: 'old', shareId: 'share', date: '2026-01-01T10:00:00.000Z' }]);
  return { services, thread };
}

const text: Partial<ThreadMessage> = { _id: 'text', message: 'Are you there?' };
const call: Partial<ThreadMessage> = { _id: 'call', callId: 'one', callRequestStart: true };
/**
 * Has the same `callId` as `call`, which links the end to the start of that call.
 */
const end: Partial<ThreadMessage> = { _id: 'end', callId: 'one', callRequestEnd: true };

/** Each case lists the service's responses to several requests, each with the messages that it contains. The same
 *  message can be in more than one response, because the requests run at the same time. */
test.each<[string, Partial<ThreadMessage>[][], { isOver?: boolean; isInRoom?: boolean }?]>([
  ['while the page was hidden or without a line', [[call], [call]]],
  [
    'with a text',
    [
      [call, text],
      [call, text],
    ],
  ],
  ['a moment before a text', [[call], [call, text]]],
  ['while the patient waited in the room', [[call], [call, text]], { isInRoom: true }],
  ['and went', [[call], [call, end], [call, end]], { isOver: true }],
])('a call that came %s', async (_when, reads, { isOver = false, isInRoom = false } = {}) => {
  const { services, thread } = await open({ isInRoom });
  // The spy still runs the real method. It is set after `open`, so it records nothing about the
  // message `old` loaded there.
  const beforeNew = vi.spyOn(thread.videoCallReceiver, 'beforeNew');
  const date = new Date().toISOString();
  // Each response gets its own copies, as from a real service. A repeated message is therefore a
  // different object with an equal `_id`, and comparing references wouldn't find it.
  const answers = reads.map((messages) => messages.map((fields) => ({ shareId: 'share', date, ...fields })));
  const messageService: object = {
    threadService: { refreshThread: async () => thread.thread },
    // Hands out the responses in the order of the requests. There is one for each read, so a
    // further request would get undefined.
    getNewThreadMessages: async () => answers.shift(),
    markShown() {},
    takeThread() {},
    keepUnread: () => false,
  };
  const reader = new ThreadReader(services, messageService as MessageDataService);
  // `map` starts all reads before the first one is awaited, so they overlap. Awaiting them one by
  // one would no longer test simultaneous requests.
  await Promise.all(reads.map(() => reader.read(thread)));

  // One message that offers to join is enough while the call is open. After `end`, not even the
  // earlier `call` may offer it.
  expect(thread.threadMessages.some(({ allowJoinCall }) => allowJoinCall)).toBe(!isOver);
  expect(thread.waitingRoomService.waitingRoomViewModel.activeCall).toBe(isInRoom);
  const heard = beforeNew.mock.calls.flatMap(([messages]) => messages.map(({ _id }) => _id));
  // New messages must be announced once, in the order of their first arrival. For the responses
  // [call] and [call, text], the ids are call, call, text, and the set leaves call, text. A second
  // announcement of `call` would make the lists differ.
  expect(heard).toEqual([...new Set(reads.flat().map(({ _id }) => _id))]);
});
