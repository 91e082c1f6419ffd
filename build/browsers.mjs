import { spawnSync } from 'node:child_process';

/** @param {string[]} names of commands, the best one first */
const find = (...names) =>
  spawnSync(names.map((name) => `command -v ${name}`).join(' || '), { shell: true })
    .stdout.toString()
    .trim();

/** Path of the system's Chromium, as Playwright's own browsers can't be downloaded everywhere; empty without one. */
export const findChromium = () => process.env.CHROMIUM ?? find('chromium', 'chromium-browser', 'google-chrome');

/** The same browser without its window, if the system has it: it shows no notifications, and a test needs half the
 *  processor. */
export const findQuickChromium = () => process.env.CHROMIUM ?? (find('chromium-headless-shell') || findChromium());

/** What the tests in other engines need: commands, and the packages of Debian that have them. */
export const engines = {
  firefox: { name: 'Firefox', commands: ['firefox-esr'], packages: 'firefox-esr' },
  webkit: { name: 'WebKit', commands: ['WebKitWebDriver', 'Xvfb'], packages: 'webkit2gtk-driver xvfb' },
};

/** @param {keyof typeof engines} engine */
export const isInstalled = (engine) => engines[engine].commands.every((command) => find(command));

/** Path of the web server in the README's example. Debian hides it from all but the system's owner. */
export const findNginx = () => find('nginx', '/usr/sbin/nginx');
