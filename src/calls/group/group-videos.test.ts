/*
 * Plays through group calls with up to three fake participants and checks who is large, who is
 * small and whose video is requested. A test changes the peers' tracks, levels or messages, then
 * lets simulated seconds pass, and each second runs one check. The clock, the peers and the set of
 * sent videos are shared by the helpers and made anew before each test.
 */
import { beforeEach, expect, test } from 'vitest';
import { fakePeer, fakeStream, fakeTrack } from '../testing/fake-group-peer';
import { GroupVideos, MainState } from './group-videos';

type Peer = ReturnType<typeof fakePeer>;
let peers: Map<string, Peer>;
let videos: GroupVideos;
/** Ids of the participants whose video the media server sends. */
let sent: Set<string>;
let now: number;

const peer = (id: string): Peer => peers.get(id)!;

beforeEach(() => {
  // Far enough from 0 that the first change to a louder participant isn't held back, since the
  // time of the last change starts at 0.
  now = 100_000;
  sent = new Set();
  peers = new Map(['A', 'B', 'C'].map((id) => [id, fakePeer(id)]));
  videos = new GroupVideos(peers, {
    // Stands in for the media server. The functions are async because the caller attaches `catch`
    // to the result.
    resumeConsumer: async (id) => sent.add(id),
    pauseConsumer: async (id) => sent.delete(id),
  });
});

/**
 * Sets the stream and the consumer id first, because `consumeVideo` ignores a peer without them.
 * It also ignores a peer who is neither large nor small, so a newcomer usually appears only at the
 * next check. A second call gives the peer a new stream, as after a reconnection.
 */
function joins(id: string): void {
  Object.assign(peer(id), { videoStream: fakeStream(fakeTrack('video', `${id} camera`)), videoConsumerId: `${id}1` });
  videos.consumeVideo(id);
}

/** Stops a participant's video without any message about it, or continues it. */
const vanishes = (id: string, isGone = true) =>
  Object.assign(peer(id).videoStream!.getVideoTracks()[0]!, { muted: isGone });

/**
 * Moves the clock before each check, so a level set just before is 1000 ms old when first read.
 */
function pass(seconds: number): void {
  for (let second = 0; second < seconds; second++) {
    now += 1000;
    videos.onCheckVideo(now);
  }
}

const speaks = (id: string, audioLevel: number, audioLevelTimestamp = now) =>
  Object.assign(peer(id).avatar, { audioLevel, audioLevelTimestamp });

const seen = () => [videos.mainPeerId, videos.secondaryPeerId, videos.mainPeerState];

test('the first is large, the second small, and nobody else is sent until they speak', () => {
  for (const id of ['A', 'B', 'C']) joins(id);
  pass(1);
  expect([...seen(), [...sent].sort()]).toEqual(['A', 'B', MainState.video, ['A', 'B']]);

  speaks('A', 0.1);
  speaks('C', 0.2);
  pass(1);
  expect([...seen(), [...sent].sort()]).toEqual(['C', 'A', MainState.video, ['A', 'C']]);

  // C became large at 102,000. The four checks end at 106,000, only 4000 ms later, so B has to
  // wait despite being louder.
  speaks('B', 0.9);
  pass(4);
  expect(videos.mainPeerId).toBe('C');
  // B's earlier level has expired by now. Two more checks are needed, because the first falls
  // exactly 5000 ms after the change, which is still too early.
  speaks('B', 0.9);
  pass(2);
  expect([...seen(), [...sent].sort()]).toEqual(['B', 'C', MainState.video, ['B', 'C']]);
});

test.each([
  ['too quiet', 0.01, 0],
  ['as loud as the one who is large', 0.5, 0],
  ['loud a while ago', 0.9, 3000],
])('%s changes nothing', (_what, level, age) => {
  for (const id of ['A', 'B']) joins(id);
  speaks('A', level === 0.5 ? 0.5 : 0);
  // Adds the second that `pass` is about to add, so the level is exactly `age` old at the check:
  // 3000 ms is already too old.
  speaks('B', level, now + 1000 - age);
  pass(1);
  expect(videos.mainPeerId).toBe('A');
});

test('while the user is elsewhere no video is sent, and nobody counts as lost', () => {
  for (const id of ['A', 'B', 'C']) joins(id);
  videos.setInSight(false);
  expect([...sent]).toEqual([]);
  for (const id of ['A', 'B', 'C']) vanishes(id);
  pass(20);
  speaks('C', 0.9);
  for (const id of ['A', 'B', 'C']) vanishes(id, false);
  pass(1);
  expect([...sent]).toEqual([]);
  // The places were filled while out of sight, without any request to resume. Returning resumes
  // those two at once, with no further check.
  videos.setInSight(true);
  expect([...seen(), [...sent].sort()]).toEqual(['C', 'A', MainState.video, ['A', 'C']]);
});

test('whom the user picked stays large until they are picked again or alone', () => {
  for (const id of ['A', 'B', 'C']) joins(id);
  pass(1);
  videos.select('C');
  speaks('B', 0.9);
  pass(1);
  expect([...seen(), [...sent].sort()]).toEqual(['C', 'A', MainState.video, ['A', 'C']]);
  // The second click only lifts the choice; C stays large until the check finds B louder. A manual
  // choice doesn't start the 5000 ms pause, so B needn't wait.
  videos.select('C');
  speaks('B', 0.9);
  pass(1);
  expect(videos.mainPeerId).toBe('B');
  videos.select('B');
  for (const id of ['A', 'C']) vanishes(id);
  pass(1);
  expect(peer('B').avatar.selected).toBe(false);
});

test('the camera goes off and on', () => {
  joins('A');
  // Changes the announced state and the track together, then delivers the message. An announced
  // camera-off keeps the video from counting as lost, even after 20 seconds.
  const camera = (video: boolean) => {
    peer('A').streamState = { audio: true, video, timestamp: now };
    vanishes('A', !video);
    videos.onPresence(peer('A'));
  };
  camera(false);
  pass(20);
  expect([...seen(), videos.connectedCount]).toEqual(['A', undefined, MainState.cameraOff, 1]);
  camera(true);
  expect(videos.mainPeerState).toBe(MainState.video);
});

test('who leaves is said to have left, then the waiting returns', () => {
  joins('A');
  pass(1);
  peer('A').callState = { inCall: false, timestamp: now };
  vanishes('A');
  videos.onPresence(peer('A'));
  // The last frame time is 101,000. At 106,000 the difference is 5000, which still shows the
  // farewell; one second later it is over the limit.
  pass(5);
  expect(videos.mainPeerState).toBe(MainState.left);
  pass(1);
  expect([videos.mainPeerState, videos.connectedCount]).toEqual([MainState.nobody, 0]);
});

test('who lost the line is waited for, then replaced; who comes back in time is shown again', () => {
  for (const id of ['A', 'B']) joins(id);
  pass(1);
  vanishes('A');
  pass(6);
  expect(seen()).toEqual(['A', 'B', MainState.lost]);
  vanishes('A', false);
  pass(1);
  expect(seen()).toEqual(['A', 'B', MainState.video]);
  vanishes('A');
  // Replacement needs more than 10,000 ms without a picture, so the tenth check still keeps A and
  // the eleventh makes B large.
  pass(11);
  expect([...seen(), [...sent]]).toEqual(['B', undefined, MainState.video, ['B']]);
});

test('among several quiet ones, too, whoever vanishes makes room, large or small', () => {
  for (const id of ['A', 'B', 'C']) joins(id);
  pass(1);
  vanishes('B');
  // The small video is refilled at the first check, whereas the large one waits for its
  // participant to return.
  pass(1);
  expect(seen()).toEqual(['A', 'C', MainState.video]);
  vanishes('B', false);
  vanishes('A');
  pass(6);
  expect(seen()).toEqual(['A', 'C', MainState.lost]);
  pass(6);
  expect([...seen(), [...sent].sort()]).toEqual(['C', 'B', MainState.video, ['B', 'C']]);
});

test('a picture that stands still says so, though the sound goes on', () => {
  joins('A');
  // Kept in a variable because the test later advances its timestamp in place, which the monitor's
  // map then shows as a new frame.
  const frames = { frames: 1, timestamp: now };
  peer('A').audioStream = fakeStream(fakeTrack('audio', 'A mic'));
  peer('A').statMonitor = {
    audioTrackStats: new Map([['A mic', { idx: 0, data: [0.1] }]]),
    videoTrackStats: new Map([['A camera', frames]]),
  };
  pass(5);
  expect(seen()).toEqual(['A', undefined, MainState.video]);
  // A stays large beyond the replacement limit because the sound still proves the connection; only
  // the state changes to lost.
  pass(15);
  expect([...seen(), videos.connectedCount]).toEqual(['A', undefined, MainState.lost, 1]);
  frames.timestamp = now;
  pass(1);
  expect(seen()).toEqual(['A', undefined, MainState.video]);
});

test('whose picture comes late or stops for a moment is small again, however quiet', () => {
  for (const id of ['A', 'B']) joins(id);
  vanishes('B');
  pass(1);
  expect([...seen(), [...sent]]).toEqual(['A', undefined, MainState.video, ['A']]);
  vanishes('B', false);
  // B takes the empty small place without having spoken.
  pass(1);
  expect([...seen(), [...sent]]).toEqual(['A', 'B', MainState.video, ['A', 'B']]);
  expect(videos.secondaryStream).toEqual(peer('B').videoStream);
});

test('who looks for a way to the others changes nothing with tracks on which nothing comes', () => {
  joins('A');
  pass(1);
  joins('B');
  expect(seen()).toEqual(['A', undefined, MainState.video]);
  vanishes('B');
  pass(1);
  expect([...seen(), peer('B').avatar.visible]).toEqual(['A', undefined, MainState.video, false]);

  vanishes('A');
  pass(12);
  joins('A');
  vanishes('A');
  peer('A').streamState = { audio: true, video: true, timestamp: now };
  // Neither a new track nor a message ends the waiting: `nobody` ranks above `lost`, so
  // `onPresence` leaves it alone until a check finds A connected.
  videos.onPresence(peer('A'));
  expect(videos.mainPeerState).toBe(MainState.nobody);
  vanishes('A', false);
  pass(1);
  expect(videos.mainPeerState).toBe(MainState.video);
});

test('who has had no line sees both again, however late the first sound comes on the new tracks', () => {
  for (const id of ['A', 'B']) joins(id);
  pass(2);
  for (const id of ['A', 'B']) vanishes(id);
  pass(3);
  // The new tracks start muted. Meanwhile B has lost the small place, which a later check must
  // give back with the new stream.
  for (const id of ['A', 'B']) {
    joins(id);
    vanishes(id);
  }
  pass(1);
  for (const id of ['A', 'B']) vanishes(id, false);
  pass(2);
  expect([videos.mainStream, videos.secondaryStream]).toEqual([peer('A').videoStream, peer('B').videoStream]);
});

test('without anybody the waiting shows at once, and a single one who returns is shown', () => {
  joins('A');
  pass(1);
  vanishes('A');
  // One check is enough, because A was neither announced as gone nor yet marked as lost. A remains
  // the main peer, so the return needs no new choice.
  pass(1);
  expect(videos.mainPeerState).toBe(MainState.nobody);
  vanishes('A', false);
  pass(1);
  expect([videos.mainPeerState, videos.mainStream]).toEqual([MainState.video, peer('A').videoStream]);
});
