import { findQuickChromium } from '../../build/browsers.mjs';

/** Options for `launchOptions`. All tests use the same ones: for other options, another browser must start, and other
 *  tests wait meanwhile. */
export const quickBrowser = {
  executablePath: findQuickChromium(),
  // Shows scrollbars, as users see them.
  ignoreDefaultArgs: ['--hide-scrollbars'],
  args: [
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
    '--no-first-run',
    '--disable-quic',
    // All pages belong to one site, and each further process costs time.
    '--disable-site-isolation-trials',
    // Simulates a camera with five frames a second and a microphone, and allows every page to use them. With more
    // frames, calls would need the whole machine.
    '--use-fake-device-for-media-stream=fps=5',
    '--use-fake-ui-for-media-stream',
    // Allows calls within this machine, and sound on pages on which nobody has pressed anything.
    '--allow-loopback-in-peer-connection',
    '--autoplay-policy=no-user-gesture-required',
  ],
};
