// Gets a fresh checkout ready. Runs before any package is there, so it needs nothing but Node.
import { spawnSync } from 'node:child_process';
import { statSync } from 'node:fs';
import { findChromium } from './browsers.mjs';

/** Runs a command with its output; answers whether it went well. */
export function run(command, options = {}) {
  const { status } = spawnSync(command, { shell: true, stdio: 'inherit', ...options });
  return status === 0;
}

/** Ends with one line that says what to do. */
export function give(up) {
  console.error(up);
  process.exit(1);
}

// How a later Vite will read its configuration is no news for whoever starts this.
process.env.VITE_CONFIG_NATIVE_IGNORE_WARNING = 'true';

export const build = () => run('npx vite build --logLevel warn');

const age = (file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;

export function installPackages() {
  if (Number.parseInt(process.versions.node, 10) < 20)
    give(`Node 20 or newer is needed, and this is ${process.version}.`);
  if (age('node_modules/.package-lock.json') >= age('package-lock.json')) return;
  console.log('Installing packages …');
  if (!run('npm ci --include=dev --no-audit --no-fund --loglevel=error'))
    give('The packages could not be installed. Is there a connection?');
}

/** Answers whether there is a browser for the tests: the one that is here, or the system's own. */
export function installChromium() {
  if (findChromium()) return true;
  console.log('Installing Chromium …');
  const root = process.getuid?.() === 0 ? '' : 'sudo -n ';
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  const install = `${root}apt-get install -y -qq chromium`;
  run(`${root}apt-get update -qq && (${install} chromium-headless-shell || ${install})`, { stdio: 'ignore', env });
  return Boolean(findChromium());
}
