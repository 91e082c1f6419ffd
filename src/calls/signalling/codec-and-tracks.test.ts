/*
 * Checks two helpers of the signalling: one moves the wanted codec to the front of the video line
 * of a session description, the other gives a connection up when its tracks stay silent for too
 * long. The second runs on a fake clock and reports by calling `terminateConnection`.
 */
import { expect, test, vi } from 'vitest';
import { FakeTrack } from '../testing/fake-peer';
import { preferVideoCodec } from './prefer-video-codec';
import { TrackMonitor } from './track-monitor';

const sdp = (types: string, ...maps: string[]) =>
  ['v=0', 'm=audio 9 RTP 0', `m=video 9 RTP ${types}`, ...maps.map((map) => `a=rtpmap:${map}`), ''].join('\r\n');

test.each([
  ['one', sdp('96 97 98 99', '96 H264/90000', '98 VP8/90000'), 'm=video 9 RTP 98 96 97 99'],
  ['the upper of two first', sdp('96 97 100', '100 VP8/90000', '96 vp8/90000'), 'm=video 9 RTP 100 96 97'],
  ['none', sdp('96 97', '96 H264/90000'), 'm=video 9 RTP 96 97'],
])('the wanted codec is the first choice: %s', (_name, description, line) => {
  const preferred = preferVideoCodec(description, 'video', 'VP8/90000');
  expect(preferred.split('\r\n')[2]).toBe(line);
  // Payload types are only reordered, for example 96 97 98 99 to 98 96 97 99, so the length stays
  // the same.
  expect(preferred.length).toBe(description.length);
  expect(preferVideoCodec(preferred, 'video', 'VP8/90000')).toBe(preferred);
});

// Both tracks share one countdown of 15 seconds. A `mute` starts it anew, so silence at 0 and at
// 10,000 ms ends at 25,000 ms. An `unmute` of either track cancels it.
test.each([
  ['silent from the start', { muted: true }, [], 15_000],
  [
    'silent for ten seconds',
    {},
    [
      ['video', 'mute', 0],
      ['video', 'unmute', 10_000],
    ],
    undefined,
  ],
  [
    'one after the other',
    {},
    [
      ['video', 'mute', 0],
      ['audio', 'mute', 10_000],
    ],
    25_000,
  ],
  [
    'the other one is heard',
    {},
    [
      ['video', 'mute', 0],
      ['audio', 'unmute', 5000],
    ],
    undefined,
  ],
] as const)('a connection without picture and sound is given up: %s', async (_name, state, events, givenUpAt) => {
  vi.useFakeTimers({ now: 0 });
  let time: number | undefined;
  const monitor = new TrackMonitor({ terminateConnection: () => (time = Date.now()) });
  const tracks = { audio: new FakeTrack('audio'), video: Object.assign(new FakeTrack('video'), state) };
  for (const track of Object.values(tracks)) monitor.startMonitor(track as unknown as MediaStreamTrack);
  for (const [kind, event, at] of events) setTimeout(() => tracks[kind].dispatchEvent(new Event(event)), at);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(time).toBe(givenUpAt);
  // Leaves `dispose` with a track that has just fallen silent.
  tracks.audio.dispatchEvent(new Event('mute'));
  monitor.dispose();
  expect(vi.getTimerCount()).toBe(0);
});
