import { findQuickChromium } from '../../build/browsers.mjs';

/** For `launchOptions`. The same for all tests: another browser is started anew for its tests, and others wait meanwhile. */
export const quickBrowser = {
  executablePath: findQuickChromium(),
  // People have them.
  ignoreDefaultArgs: ['--hide-scrollbars'],
  args: [
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
    '--no-first-run',
    '--disable-quic',
    // All pages are of one site, and each process more takes its time.
    '--disable-site-isolation-trials',
    // A camera and a microphone that move and beep, and that everybody may use. Pages that send and show each other take a
    // whole machine otherwise.
    '--use-fake-device-for-media-stream=fps=5',
    '--use-fake-ui-for-media-stream',
    // Calls inside this machine, which also somebody joins who hasn't pressed anything.
    '--allow-loopback-in-peer-connection',
    '--autoplay-policy=no-user-gesture-required',
  ],
};
