import type { Browser, Locator, Page } from '@playwright/test';
import { watchCalls, watchLine } from './calls';
import { Control } from './control';

export interface Member {
  page: Page;
  /** address that opens another device of this patient */
  address: string;
  /** connection to the signalling database */
  line: Awaited<ReturnType<typeof watchLine>>;
}

/** Creates patients who are in one group. Each has a page in which a call can be joined. */
export async function openGroup(browser: Browser, baseURL: string, names: string[]) {
  const { origin } = new URL(baseURL);
  const controls = await Promise.all(names.map(() => Control.start(origin, { answerTime: 0 })));
  const participants = controls.map(({ patient }, index) => ({
    participantId: patient.id,
    participantData: { name: names[index] },
  }));
  const callId = crypto.randomUUID();
  return Promise.all(
    controls.map(async (control): Promise<Member> => {
      const { _id: shareId, groupChat } = (await control.records('share')).find(({ isGroupChat }) => isGroupChat)!;
      await control.changeRecord('share', shareId, { groupChat: { ...(groupChat as object), participants } });
      await control.doctorWrites({ shareId, kind: 'groupCall', fields: { callId }, isSilent: true });
      const page = await (await browser.newContext({ baseURL, viewport: { width: 800, height: 600 } })).newPage();
      await watchCalls(page);
      const line = await watchLine(page);
      const address = control.openAddress('/m/?desktop=1#tabstrip-messages');
      await page.goto(address, { waitUntil: 'commit' });
      return { page, address, line };
    }),
  );
}

export async function join(page: Page): Promise<void> {
  const thread = page.locator('#doctor-thread');
  if (!(await thread.isVisible())) await page.locator('#tabstrip-messages').getByText('Our care team').click();
  await thread.locator('.join-call button').last().click();
}

/** Resolves with the number of pictures that a video has shown since it got its stream. */
export const framesOf = (video: Locator): Promise<number> =>
  video.evaluateAll(([element]) => (element as HTMLVideoElement)?.getVideoPlaybackQuality().totalVideoFrames ?? 0);

/** Resolves with the number of other participants who can be heard. */
export const heardBy = (page: Page): Promise<number> =>
  page.locator('#video-call audio').evaluateAll(
    (elements) =>
      (elements as HTMLAudioElement[]).filter(({ paused, srcObject }) => {
        const [track] = (srcObject as MediaStream | null)?.getAudioTracks() ?? [];
        return !paused && track && !track.muted && track.readyState === 'live';
      }).length,
  );
