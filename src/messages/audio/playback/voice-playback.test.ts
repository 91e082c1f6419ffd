// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../../shell/fake-services';
import { VoicePlayback } from './voice-playback';

const showMessage = vi.fn();
const services = fakeServices({ dialogs: { showMessage }, site: { isOnLine: () => true } });
const card = (_id: string, audioDuration: number) => ({ audio: { _id, images: [], audioDuration } });
/**
 * 65 seconds make easy numbers: 13 seconds are exactly 20%.
 */
const [long, short] = [card('long', 65), card('short', 3)];

let playback: VoicePlayback;
let isAllowed: boolean;
const player = () => document.querySelector('audio')!;
const happens = (event: string) => player().dispatchEvent(new Event(event));
const play = (data = long) => playback.playAudioMessage({ data });
/** Returns what a card shows: its button, time and progress. */
const shown = (data = long) => {
  // Asks the same methods as the card, so a wrong combination of states shows up as a wrong word.
  const button = playback.shouldShowLoading(data) ? 'loader' : playback.shouldShowPause(data) ? 'pause' : 'play';
  return `${button} ${playback.getAudioDuration(data)} ${playback.getAudioProgressWidth(data)}`;
};
/**
 * The position must be set before the event, because the handler of `timeupdate` reads
 * `currentTime`.
 */
const hear = (seconds: number) => {
  player().currentTime = seconds;
  happens('timeupdate');
};

beforeEach(() => {
  // `play` and `pause` do nothing here. The tests raise the events that would follow, such as "playing".
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue();
  // Removes the previous test's player from the page. Otherwise `player()` would find that older
  // element first.
  playback?.dispose();
  isAllowed = true;
  playback = new VoicePlayback(services, { addressOf: ({ _id }) => `/${_id}.mp3` }, () => isAllowed);
  showMessage.mockClear();
});

test('a message loads, plays, pauses, goes on and ends', () => {
  expect(shown()).toBe('play 01:05 0%');
  play();
  expect(shown()).toBe('loader 01:05 0%');
  happens('playing');
  hear(13.9);
  // 13.9 is rounded down to 13 seconds, and 13 of 65 seconds are 20%.
  expect(shown()).toBe('pause 00:13 20%');
  playback.pauseAudioMessage({ data: long });
  happens('pause');
  expect(shown()).toBe('play 00:13 20%');
  play();
  // Continuing shows the pause button at once, without a `playing` event, since the file isn't
  // loaded anew.
  expect(shown()).toBe('pause 00:13 20%');
  happens('ended');
  // After the end, the card shows the whole length again instead of the played time.
  expect(shown()).toBe('play 01:05 0%');
});

test('only one is heard; while it loads, others wait for another press', () => {
  play();
  play(short);
  // The second press is ignored, not queued, so the short message keeps its play button.
  expect([shown(), shown(short)]).toEqual(['loader 01:05 0%', 'play 00:03 0%']);
  happens('playing');
  hear(5);
  play(short);
  expect([shown(), shown(short)]).toEqual(['play 01:05 0%', 'loader 00:03 0%']);
  // Both messages share one element, whose `src` is replaced.
  expect(document.querySelectorAll('audio')).toHaveLength(1);
});

test('a message can be begun and heard anywhere', () => {
  playback.moveAudioMessage(long, 40);
  // The position is already set, but a loading message still shows its whole length and no
  // progress.
  expect([player().currentTime, shown()]).toEqual([40, 'loader 01:05 0%']);
  happens('playing');
  playback.moveAudioMessage(long, 60);
  // 60 of 65 seconds are 92.3%, rounded to 92%.
  expect([player().currentTime, shown()]).toEqual([60, 'pause 01:00 92%']);
});

test('what can’t be played is said once, and never by its address', () => {
  play();
  happens('error');
  // The `src` is gone because the address contains the private key.
  expect([shown(), player().getAttribute('src'), showMessage.mock.calls.length]).toEqual(['play 01:05 0%', null, 1]);
});

test('nothing plays while the microphone listens, or once the conversation was left', () => {
  isAllowed = false;
  play();
  // A refused press returns before anything is loaded, so there is no current message.
  expect(playback.currentAudio).toBeUndefined();
  isAllowed = true;
  play();
  playback.dispose();
  // Disposing must remove the element itself, as it hangs on the page's body and not in a card.
  expect(document.querySelector('audio')).toBeNull();
});
