// Gets a fresh checkout ready. Runs before any package is there, so it needs nothing but Node.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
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

const packagesIn = (list) => (existsSync(list) ? JSON.parse(readFileSync(list, 'utf8')).packages : {});

/** The files' dates tell nothing: each checkout writes the list anew, and several can share their packages. */
function hasPackages() {
  const installed = packagesIn('node_modules/.package-lock.json');
  return Object.entries(packagesIn('package-lock.json')).every(
    ([path, { version, optional }]) => path === '' || optional || installed[path]?.version === version,
  );
}

export function installPackages() {
  if (Number.parseInt(process.versions.node, 10) < 20)
    give(`Node 20 or newer is needed, and this is ${process.version}.`);
  if (hasPackages()) return;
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
