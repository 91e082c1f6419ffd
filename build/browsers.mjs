import { spawnSync } from 'node:child_process';
import { createRequire } from 'node:module';

/** Returns the path of the first command that exists, or an empty text.
 *  @param {string[]} names */
export const findCommand = (...names) =>
  spawnSync(names.map((name) => `command -v ${name}`).join(' || '), { shell: true })
    .stdout.toString()
    .trim();

/** Returns whether a browser starts. An existing command isn't enough: on Ubuntu, `chromium` may only print how to
 *  install the browser. */
const starts = (path) => spawnSync(path, ['--version'], { stdio: 'ignore' }).status === 0;

/** Returns the path of Playwright's own browser, which may not be downloaded yet. Returns an empty text if the path
 *  is unknown. */
function fetchedByPlaywright() {
  try {
    return createRequire(import.meta.url)('@playwright/test').chromium.executablePath();
  } catch {
    // The packages aren't installed yet, or Playwright has no browser for this system.
    return '';
  }
}

/** Returns the path in the environment variable `CHROMIUM`, if it is set, without checking it. Otherwise returns the
 *  path of the first browser that starts, or an empty text. */
const findBrowser = (...commands) =>
  process.env.CHROMIUM ??
  [
    ...commands.map((command) => findCommand(command)),
    fetchedByPlaywright(),
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  ].find((path) => path && starts(path)) ??
  '';

const COMMANDS = ['chromium', 'chromium-browser', 'google-chrome'];

/** Returns the path of Chromium or Chrome, or an empty text. */
export const findChromium = () => findBrowser(...COMMANDS);

/** Prefers the headless browser, which needs half the processor time but can't show notifications. */
export const findQuickChromium = () => findBrowser('chromium-headless-shell', ...COMMANDS);

/** Commands that the tests in other browser engines need, and the Debian packages that contain them. */
export const engines = {
  firefox: { name: 'Firefox', commands: ['firefox-esr'], packages: 'firefox-esr' },
  webkit: { name: 'WebKit', commands: ['WebKitWebDriver', 'Xvfb'], packages: 'webkit2gtk-driver xvfb' },
};

/** @param {keyof typeof engines} engine */
export const isInstalled = (engine) => engines[engine].commands.every((command) => findCommand(command));

/** Returns the path of nginx, or an empty text. On Debian, only root's search path contains the folder of nginx, so
 *  this folder is named here. */
export const findNginx = () => findCommand('nginx', '/usr/sbin/nginx');
