import type { Browser, Page } from '@playwright/test';
import type { ThreadMessage } from '../../src/messages';
import type { Tab } from './engines/tab';
import { expect } from './fixtures';

interface Watched {
  connections: RTCPeerConnection[];
  tracks: MediaStreamTrack[];
}

/** Notes the page's call connections, and each camera and microphone that it turns on. Must be called before the page
 *  opens. */
export const watchCalls = (page: Page) => page.addInitScript(noteCalls);

/** Runs in the page. In Firefox, it runs in a scope of its own, which reaches the page through its window. */
export function noteCalls(): void {
  const here = window as unknown as Watched;
  Object.assign(here, { connections: [], tracks: [] });
  const Native = RTCPeerConnection;
  window.RTCPeerConnection = class extends Native {
    constructor(configuration?: RTCConfiguration) {
      super(configuration);
      here.connections.push(this);
    }
  };
  const { mediaDevices } = navigator;
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (wishes) => {
    const stream = await open(wishes);
    here.tracks.push(...stream.getTracks());
    return stream;
  };
}

/** Resolves with what has arrived over the open connections: the loudness of the sound, the number of pictures, and the
 *  number of connections. */
const received = (page: Pick<Tab, 'evaluate'>) =>
  page.evaluate(async () => {
    const counts = { audio: 0, video: 0, connections: 0 };
    for (const pc of (window as unknown as Watched).connections) {
      if (pc.connectionState === 'closed') continue;
      counts.connections++;
      // Has a time-out, because Firefox never resolves this for a connection that closes meanwhile.
      const closed = new Promise<Map<string, never>>((resolve) => setTimeout(resolve, 5000, new Map()));
      const stats = await Promise.race([pc.getStats(), closed]);
      for (const { type, framesDecoded = 0, totalAudioEnergy = 0 } of stats.values()) {
        if (type !== 'inbound-rtp') continue;
        counts.audio += totalAudioEnergy;
        counts.video += framesDecoded;
      }
    }
    return counts;
  });

/** Resolves with the number of pictures that have arrived from the others. */
export const pictureCount = async (page: Page): Promise<number> => (await received(page)).video;

/** Expects that the other side is seen and heard, over a single connection. */
export async function expectMedia(page: Pick<Tab, 'evaluate'>, { hasPicture = true } = {}): Promise<void> {
  let before = await received(page);
  await expect
    .poll(
      async () => {
        const now = await received(page);
        const grows = { audio: now.audio > before.audio, video: now.video > before.video };
        before = now;
        return { ...grows, connections: now.connections };
      },
      { timeout: 40_000 },
    )
    .toEqual({ audio: true, video: hasPicture, connections: 1 });
}

/** Resolves with whether a camera or a microphone is on. */
export const hasDeviceOn = (page: Page): Promise<boolean> =>
  page.evaluate(() => (globalThis as unknown as Watched).tracks.some(({ readyState }) => readyState === 'live'));

/** Lets a test cut and restore the page's connection to the signalling database. Must be called before the page
 *  opens. */
export async function watchLine(page: Page) {
  const lines = new Set<{ close(): Promise<void> }>();
  let isCut = false;
  await page.routeWebSocket(/\/\.ws\?/, (line) => {
    if (isCut) void line.close();
    else line.connectToServer();
    lines.add(line);
  });
  return {
    async cut() {
      isCut = true;
      for (const line of lines) await line.close();
      lines.clear();
    },
    mend() {
      isCut = false;
    },
  };
}

/** Lets a test cut and restore the whole network of the page. Must be called before a call begins, so that its pictures
 *  and sound are lost as well. `cutMedia` cuts only those. */
export async function watchNetwork(page: Page) {
  const browser = await page.context().newCDPSession(page);
  const quick = 1e9;
  const set = (offline: boolean, packetLoss = offline ? 100 : 0) =>
    browser.send('Network.emulateNetworkConditions', {
      offline,
      latency: 0,
      downloadThroughput: quick,
      uploadThroughput: quick,
      packetLoss,
    });
  await browser.send('Network.enable');
  await set(false);
  return { cut: () => set(true), cutMedia: () => set(false, 100), mend: () => set(false) };
}

/** Opens the doctor's side of a call, in a browser context of its own. */
export async function openDoctor(browser: Browser, { callId, isAudioCall, version }: ThreadMessage) {
  const doctor = await (await browser.newContext()).newPage();
  await watchCalls(doctor);
  const line = await watchLine(doctor);
  const query = new URLSearchParams({
    call: callId!,
    version: String(version ?? 1),
    ...(isAudioCall && { audio: '' }),
  });
  await doctor.goto(`/doctor-call?${query}`);
  return { doctor, line };
}
