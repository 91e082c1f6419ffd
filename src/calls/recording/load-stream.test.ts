// @vitest-environment happy-dom
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { loadStream } from './load-stream';

/**
 * Vitest moves `vi.mock` above the imports, so the state that its factory reads has to be hoisted
 * with it.
 */
const hls = vi.hoisted(() => ({
  isSupported: true,
  handlers: {} as Record<string, (event: string, data: object) => void>,
  startLoad: vi.fn(),
}));

vi.mock('hls.js/light', () => ({
  default: class {
    static Events = { ERROR: 'error', FRAG_LOADED: 'part', MANIFEST_PARSED: 'list' };
    static isSupported = () => hls.isSupported;
    on = (event: string, handler: () => void) => {
      hls.handlers[event] = handler;
    };
    /**
     * Must stand after `on`, because class fields are set in order. The handler stays registered
     * after its first event, so a test should raise `list` only once.
     */
    once = this.on;
    startLoad = hls.startLoad;
    loadSource() {}
    attachMedia() {}
    destroy() {}
  },
}));

beforeEach(() => {
  Object.assign(texts, homeTable('en'));
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

/** Simulated events of the two ways to play a recording. `tries` mocks the function that continues loading. */
const players = {
  'the library': () => {
    const raise = (event: string, data = {}) => hls.handlers[event]!(event, data);
    return {
      canPlay: () => raise('list'),
      // Code 0 selects the offline message as long as no manifest has been parsed. After that,
      // only `fatal` decides whether loading starts again.
      fail: () => raise('error', { fatal: true, response: { code: 0 } }),
      goOn: () => raise('part'),
      text: texts.offlineModeMessage,
      tries: hls.startLoad,
    };
  },
  'the browser': (video: HTMLVideoElement) => {
    const raise = (event: string) => video.dispatchEvent(new Event(event));
    return {
      canPlay: () => raise('loadeddata'),
      fail: () => raise('error'),
      goOn: () => raise('loadeddata'),
      text: texts.generalError,
      tries: vi.spyOn(video, 'load'),
    };
  },
};

describe.each(['the library', 'the browser'] as const)('a film that %s plays', (name) => {
  async function open() {
    hls.isSupported = name === 'the library';
    const video = document.createElement('video');
    video.canPlayType = () => 'maybe';
    const loading = loadStream(video, '/film/', false);
    // `loadStream` registers its handlers after a dynamic import, so an event raised before this
    // point would find none.
    await vi.dynamicImportSettled();
    const player = players[name](video);
    player.tries.mockClear();
    return { ...player, loading };
  }

  test('is loaded on after each break, more and more slowly, until it is closed', async () => {
    const { canPlay, fail, goOn, loading, tries } = await open();
    canPlay();
    const end = await loading;
    const triesIn = async (time: number) => {
      fail();
      tries.mockClear();
      await vi.advanceTimersByTimeAsync(time);
      return tries.mock.calls.length;
    };
    // The first break is followed by a new load within 1 s. The pause after the second is longer,
    // so 1 s brings none. It is still running when the third break comes, yet the next 4 s bring a
    // single load.
    expect([await triesIn(1000), await triesIn(1000), await triesIn(4000)]).toEqual([1, 0, 1]);
    goOn();
    // Data has arrived and reset the pause, so 1 s is enough again.
    expect(await triesIn(1000)).toBe(1);
    fail();
    end();
    // Needed after `end()`, which in the browser's case calls `video.load()` itself to unload the
    // film. Only the load that was still pending from `fail()` may not happen.
    tries.mockClear();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(tries).not.toHaveBeenCalled();
  });

  test('and can’t be loaded at all is told, and not tried again', async () => {
    const { fail, loading, text, tries } = await open();
    fail();
    await expect(loading).rejects.toBe(text);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(tries).not.toHaveBeenCalled();
  });
});
