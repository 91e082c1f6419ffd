/*
 * Tests the path of a voice message from the microphone button to the sent message, with the real
 * `VoiceRecording`, `Mp3Recorder` and `MicrophoneCapture` joined together. Only the edges are
 * fake: the opener of the microphone, the encoder's worker, the upload and the sending. `setUp`
 * builds a new chain for each test and returns switches that make those edges wait or fail. The
 * clock is fake too, so a test must advance it for a recording to grow longer.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../../localization';
import { homeTable } from '../../../localization/texts/tables';
import { fakeServices } from '../../../shell/fake-services';
import type { VoiceMessage } from '../../model/thread-message';
import { MicrophoneCapture } from '../capture/microphone-capture';
import type { EncoderCommand } from '../encoder/commands';
import { Mp3Recorder } from './mp3-recorder';
import { VoiceRecording } from './voice-recording';

/** Fake encoder that returns the samples unchanged. */
class FakeEncoder {
  onmessage?: (answer: { data: Uint8Array[] }) => void;
  /**
   * Samples are kept even if they come before `init`, because the fake microphone already delivers
   * sound while it is being opened.
   */
  #heard: Uint8Array[] = [];
  #isOpen = false;
  terminate() {}
  postMessage([command, value]: EncoderCommand) {
    if (command === 'init') this.#isOpen = true;
    if (command === 'encode') this.#heard.push(new Uint8Array(value as Int16Array));
    if (command !== 'dump') return;
    const [data, isOpen] = [this.#heard, this.#isOpen];
    this.#heard = [];
    this.#isOpen = false;
    // A `dump` without an earlier `init` gets no answer. `Mp3Recorder` hands each answer to the
    // oldest waiting `stop`, so a surplus one could settle the wrong call.
    if (isOpen) queueMicrotask(() => this.onmessage?.({ data }));
  }
}
// Vitest moves this call above the imports. That works because `FakeEncoder` is only looked up
// when `startEncoder` is called, after the class exists.
vi.mock('../encoder/start-encoder', () => ({ startEncoder: () => new FakeEncoder() }));

const showMessage = vi.fn();
const services = fakeServices({
  dialogs: { showMessage },
  navigation: { guardSlowPromise: async (work) => void (await work) },
  nativeShell: { isPresent: true },
  reports: { trackError: vi.fn() },
  site: { isOnLine: () => true },
});

function setUp() {
  // `answer` is read at each opening of the microphone, so a test can replace it after `setUp` to
  // delay or refuse access.
  const state = { isOn: false, uploads: 0, sent: [] as string[], answer: () => Promise.resolve() };
  let lose = () => {};
  const capture = new MicrophoneCapture(async (hear, onLost) => {
    await state.answer();
    state.isOn = true;
    lose = onLost;
    hear([1 / 32767, 2 / 32767]);
    return {
      close: () => {
        state.isOn = false;
      },
    };
  });
  // Number of coming attempts that fail. With 1, the next attempt throws and leaves 0, and the one
  // after it succeeds. Values below zero also mean success.
  const failures = { upload: 0, message: 0 };
  const files = {
    async save(recording: Blob, seconds: number): Promise<VoiceMessage> {
      if (failures.upload-- > 0) throw new Error('No connection');
      state.uploads++;
      // The bytes of the file become the id, so "1,2" in `sent` proves that exactly the recorded
      // sound arrived.
      return { _id: `${new Uint8Array(await recording.arrayBuffer())}`, images: [], audioDuration: seconds };
    },
  };
  const recording = new VoiceRecording(
    services,
    files,
    (audio) => {
      if (failures.message-- > 0) throw new Error('No connection');
      state.sent.push(`${audio._id} for ${audio.audioDuration} s`);
    },
    new Mp3Recorder(services, capture),
  );
  // `lose` is wrapped because the variable gets its real function only when the microphone opens.
  return { failures, lose: () => lose(), recording, state };
}

type Setting = ReturnType<typeof setUp>;

beforeEach(() => {
  vi.useFakeTimers();
  showMessage.mockClear();
  Object.assign(texts, homeTable('en'));
});

// The stage after `dispose` is still "recording", because `dispose` turns off the microphone
// without changing the stage.
test.each<[string, (setting: Setting) => unknown, stage: string, sent: string[]]>([
  ['is sent', ({ recording }) => recording.onSendAudio(), 'idle', ['1,2 for 3 s']],
  ['is dropped', ({ recording }) => recording.onStopAudio(), 'idle', []],
  ['waits while another view is shown', ({ recording }) => recording.halt(), 'stopped', []],
  ['waits when the microphone is taken away', ({ lose }) => lose(), 'stopped', []],
  ['ends after two minutes', () => vi.advanceTimersByTimeAsync(200_000), 'stopped', []],
  ['ends with the conversation', ({ recording }) => recording.dispose(), 'recording', []],
  [
    'comes back after a failed upload',
    ({ failures, recording }) => {
      failures.upload = 1;
      return recording.onSendAudio();
    },
    'stopped',
    [],
  ],
])('what was said %s, and the microphone is off', async (_what, act, stage, sent) => {
  const setting = setUp();
  const { recording, state } = setting;
  await recording.start();
  await vi.advanceTimersByTimeAsync(3000);
  expect([recording.stage, recording.recordingTime, state.isOn]).toEqual(['recording', '00:03', true]);
  await act(setting);
  // Lets promises settle that `act` doesn't return, such as the encoder's answer after `halt`.
  await vi.advanceTimersByTimeAsync(0);
  expect([state.isOn, recording.stage, state.sent]).toEqual([false, stage, sent]);
});

test('after two minutes the bar is full, and the recording can still be sent', async () => {
  const { recording, state } = setUp();
  await recording.start();
  // The timer halts the recording at 120 s, so the remaining 30 s add nothing.
  await vi.advanceTimersByTimeAsync(150_000);
  expect([recording.recordingTime, recording.audioProgressWidth]).toEqual(['02:00', '100%']);
  await recording.onSendAudio();
  expect(state.sent).toEqual(['1,2 for 120 s']);
});

// The first try fails before anything is stored. The second uploads, but its message fails. The
// third reuses the stored upload, so `uploads` stays 1.
test('a second try sends the same recording once, however far the first one came', async () => {
  const { failures, recording, state } = setUp();
  await recording.start();
  failures.upload = 1;
  await recording.onSendAudio();
  failures.message = 1;
  await recording.onSendAudio();
  await recording.onSendAudio();
  expect([state.uploads, state.sent, recording.stage]).toEqual([1, ['1,2 for 0 s'], 'idle']);
});

test('a microphone that is allowed too late stays off', async () => {
  const { recording, state } = setUp();
  let allow = () => {};
  state.answer = () =>
    new Promise((resolve) => {
      allow = resolve;
    });
  // Not awaited yet, because `start` can't finish before `allow` is called. `halt` has to come in
  // between, while the stage is "starting".
  const start = recording.start();
  recording.halt();
  allow();
  await start;
  expect([state.isOn, recording.stage, showMessage.mock.calls]).toEqual([false, 'idle', []]);
});

test.each([
  ['NotAllowedError', /^You have denied permission to record audio\. Allow the microphone/],
  ['NotReadableError', /Close other apps/],
  ['AbortError', /Close other apps/],
  ['NotSupportedError', /Connect a loudspeaker/],
  ['NotFoundError', /Connect one/],
])('%s is explained, with what to do', async (name, text) => {
  const { recording, state } = setUp();
  // The message is empty because the explanation is chosen by the error's name alone.
  state.answer = () => Promise.reject(new DOMException('', name));
  await recording.start();
  expect(showMessage).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(text));
  expect(recording.isRecordingAudio).toBe(false);
  // A refusal must lead back to "idle", since `start` does nothing in any other stage.
  state.answer = () => Promise.resolve();
  await recording.start();
  expect(recording.stage).toBe('recording');
});
