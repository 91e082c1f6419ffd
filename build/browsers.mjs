import { spawnSync } from 'node:child_process';
import { createRequire } from 'node:module';

/** @param {string[]} names of commands, the best one first */
export const findCommand = (...names) =>
  spawnSync(names.map((name) => `command -v ${name}`).join(' || '), { shell: true })
    .stdout.toString()
    .trim();

/** Whether a browser starts. In Ubuntu's containers `chromium` is a text that says where else to get one. */
const starts = (path) => spawnSync(path, ['--version'], { stdio: 'ignore' }).status === 0;

/** Where Playwright puts a browser that it has fetched; empty before the packages are installed. */
function fetchedByPlaywright() {
  try {
    return createRequire(import.meta.url)('@playwright/test').chromium.executablePath();
  } catch {
    // There are no packages yet, or Playwright has no browser for this system.
    return '';
  }
}

/** The first of these commands, else the browser of Playwright or of a Mac; empty without any that starts. */
const findBrowser = (...commands) =>
  process.env.CHROMIUM ??
  [
    ...commands.map((command) => findCommand(command)),
    fetchedByPlaywright(),
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  ].find((path) => path && starts(path)) ??
  '';

const COMMANDS = ['chromium', 'chromium-browser', 'google-chrome'];

/** Path of a Chromium or Chrome, empty without one. */
export const findChromium = () => findBrowser(...COMMANDS);

/** The same browser without its window, if the system has it: it shows no notifications, and a test needs half the
 *  processor. */
export const findQuickChromium = () => findBrowser('chromium-headless-shell', ...COMMANDS);

/** What the tests in other engines need: commands, and the packages of Debian that have them. */
export const engines = {
  firefox: { name: 'Firefox', commands: ['firefox-esr'], packages: 'firefox-esr' },
  webkit: { name: 'WebKit', commands: ['WebKitWebDriver', 'Xvfb'], packages: 'webkit2gtk-driver xvfb' },
};

/** @param {keyof typeof engines} engine */
export const isInstalled = (engine) => engines[engine].commands.every((command) => findCommand(command));

/** Path of the web server in the README's example. Debian hides it from all but the system's owner. */
export const findNginx = () => findCommand('nginx', '/usr/sbin/nginx');
