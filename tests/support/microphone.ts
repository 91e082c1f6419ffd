import { findQuickChromium } from '../../build/browsers.mjs';

/** For `launchOptions`: a microphone that beeps, and that everybody may use. */
export const withMicrophone = {
  executablePath: findQuickChromium(),
  args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
};
