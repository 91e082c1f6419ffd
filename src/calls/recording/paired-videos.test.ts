/*
 * Checks how two videos are kept in step, using fake elements that raise media events by hand.
 * Each test begins with a started pair in which both videos play. A test then raises an event on
 * one side, lets the queued `play()` and `pause()` calls run with `settle`, and looks at both
 * sides and at the flags that the handlers set.
 */
import { beforeEach, expect, test } from 'vitest';
import { PairedVideos } from './paired-videos';

/** Fake video element that plays and pauses without a delay. */
class FakeVideo extends EventTarget {
  currentTime = 0;
  duration = 60;
  volume = 1;
  muted = false;
  paused = true;

  async play(): Promise<void> {
    // A repeated `play()` raises no second event, so the two videos can't keep starting each
    // other.
    if (!this.paused) return;
    this.paused = false;
    this.raise('play', 'playing');
  }

  pause(): void {
    if (this.paused) return;
    this.paused = true;
    this.raise('pause');
  }

  raise(...events: string[]): void {
    for (const event of events) this.dispatchEvent(new Event(event));
  }
}

let videos: Record<'self' | 'other', FakeVideo>;
let pair: PairedVideos;
let [isLoading, isEnded] = [false, false];

/**
 * A timer runs after all pending promise callbacks, so the queues of both players are empty by
 * then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));
/**
 * The leading video comes first, then the one that follows.
 */
const playing = () => [!videos.other.paused, !videos.self.paused];

beforeEach(async () => {
  videos = { self: new FakeVideo(), other: new FakeVideo() };
  const handlers = {
    onLoading: (value: boolean) => {
      isLoading = value;
    },
    onEnded: (value: boolean) => {
      isEnded = value;
    },
  };
  pair = new PairedVideos(videos as unknown as ConstructorParameters<typeof PairedVideos>[0], handlers, false);
  pair.start();
  await settle();
});

test('both wait while one has nothing to show', async () => {
  expect(playing()).toEqual([true, true]);
  videos.self.raise('waiting');
  await settle();
  expect([videos.other.paused, isLoading]).toEqual([true, true]);
  videos.self.raise('canplay');
  await settle();
  expect([...playing(), isLoading]).toEqual([true, true, false]);
});

test('both wait for one that has failed and is loaded anew', async () => {
  // Set directly, because `pause()` would raise `pause` before `error`, and the pair would take it
  // for a pause by the user.
  videos.other.paused = true;
  videos.other.raise('error', 'pause');
  await settle();
  expect([...playing(), isLoading]).toEqual([false, false, true]);
  videos.other.raise('canplay');
  await settle();
  expect([...playing(), isLoading]).toEqual([true, true, false]);
});

// The tolerance is 0.2 s: a difference of 0.15 s is left alone, one of 0.3 s is corrected to the
// leader's time.
test.each([
  [10.15, 10.15],
  [10.3, 10],
])('the small one at %d goes to %d', (time, corrected) => {
  videos.other.currentTime = 10;
  videos.self.currentTime = time;
  videos.other.raise('timeupdate');
  expect(videos.self.currentTime).toBe(corrected);
});

test('the controls work on both, and at the end both begin anew', async () => {
  videos.other.pause();
  await settle();
  // The browser raises `canplay` after a jump to another time. The paused videos must not start to play then.
  videos.other.raise('canplay');
  await settle();
  expect(playing()).toEqual([false, false]);
  videos.other.muted = true;
  videos.other.raise('volumechange');
  expect(videos.self.muted).toBe(true);
  videos.self.paused = true;
  videos.self.raise('ended');
  // When one side ends, the other jumps to its own end, here 60 s.
  expect([isEnded, videos.other.currentTime]).toEqual([true, 60]);
  pair.playAgain();
  await settle();
  expect([isEnded, ...playing(), videos.self.currentTime, videos.other.currentTime]).toEqual([false, true, true, 0, 0]);
  // Pauses the elements directly and not through the queues, so the result can be checked at once.
  pair.end();
  expect(playing()).toEqual([false, false]);
});
