import type { Page } from '@playwright/test';
import { findQuickChromium } from '../../build/browsers.mjs';

/** For `launchOptions`: a microphone that beeps, and that everybody may use. */
export const withMicrophone = {
  executablePath: findQuickChromium(),
  args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
};

interface Recorded {
  tracks: MediaStreamTrack[];
}

/** Before the page opens. Answers whether any of its pages has a microphone on. */
export async function watchMicrophone(page: Page): Promise<() => Promise<boolean>> {
  await page.addInitScript(() => {
    const here = globalThis as unknown as Recorded;
    here.tracks = [];
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async (wishes) => {
      const stream = await open(wishes);
      here.tracks.push(...stream.getTracks());
      return stream;
    };
  });
  return () =>
    page.evaluate(() => (globalThis as unknown as Recorded).tracks.some(({ readyState }) => readyState === 'live'));
}
