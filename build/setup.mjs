// Gets a fresh checkout ready. Runs before any package is there, so it needs nothing but Node.
import { spawn, spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { engines, findChromium, findCommand, findNginx, isInstalled } from './browsers.mjs';

/** Runs a command with its output; answers whether it went well. */
export function run(command, options = {}) {
  const { status } = spawnSync(command, { shell: true, stdio: 'inherit', ...options });
  return status === 0;
}

/** The same beside others: resolves with its output in one piece. */
export const runBeside = (command, options = {}) =>
  new Promise((resolve) => {
    const child = spawn(command, { shell: true, stdio: ['ignore', 'pipe', 'pipe'], ...options });
    const parts = [];
    for (const stream of [child.stdout, child.stderr]) stream.on('data', (part) => parts.push(part));
    child.on('close', (status) => resolve({ isGood: status === 0, output: Buffer.concat(parts) }));
  });

/** Ends with one line that says what to do. */
export function give(up) {
  console.error(up);
  process.exit(1);
}

export const build = (start = run) => start('npx vite build --logLevel warn');
/** The pages that the phone's application carries. Scripts of doctors come from the service, which is on this machine. */
export const buildForPhone = (start = run) =>
  start('npx vite build --mode phone --logLevel warn', { env: { SCRIPT_HOSTS: 'http://*:*', ...process.env } });

const packagesIn = (list) => (existsSync(list) ? JSON.parse(readFileSync(list, 'utf8')).packages : {});

/** Whether an optional package is the compiled part of another one for this machine. npm leaves it out when the Node that
 *  installs is too old for it. */
function isForThisMachine({ os, cpu, libc }) {
  process.report.excludeNetwork = true;
  const ownLibc = () => (process.report.getReport().header.glibcVersionRuntime ? 'glibc' : 'musl');
  return os?.includes(process.platform) && cpu?.includes(process.arch) && (!libc || libc.includes(ownLibc()));
}

/** The files' dates tell nothing: each checkout writes the list anew, and several can share their packages. */
function hasPackages() {
  const installed = packagesIn('node_modules/.package-lock.json');
  return Object.entries(packagesIn('package-lock.json')).every(
    ([path, wanted]) =>
      path === '' || installed[path]?.version === wanted.version || (wanted.optional && !isForThisMachine(wanted)),
  );
}

/** What the build tool runs on, as package.json says. */
function isNodeNewEnough() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  return major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19);
}

export function installPackages() {
  if (!isNodeNewEnough()) give(`Node 20.19, or 22.12 and newer, is needed, and this is ${process.version}.`);
  if (hasPackages()) return;
  console.log('Installing packages …');
  if (!run('npm ci --include=dev --no-audit --no-fund --loglevel=error'))
    give('The packages could not be installed. Is there a connection?');
}

/** before a command that only the system's owner may run */
const root = process.getuid?.() === 0 ? '' : 'sudo -n ';

/** Installs packages of the system, where it is Debian and lets us: the first choice that it has. */
function installFromSystem(...choices) {
  if (!findCommand('apt-get')) return;
  console.log(`Installing with apt-get: ${choices[0]} …`);
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  const installs = choices.map((packages) => `${root}apt-get install -y -qq ${packages}`);
  run(`${root}apt-get update -qq && (${installs.join(' || ')})`, { stdio: 'ignore', env });
}

/** Answers whether there is a browser for the tests: the one that is here, the system's own, or Playwright's. */
export function installChromium() {
  if (!findChromium()) installFromSystem('chromium chromium-headless-shell', 'chromium');
  if (!findChromium()) {
    // On Debian and Ubuntu the browser's libraries may be missing as well, and only the system's owner may install them.
    const options = findCommand('apt-get') && run(`${root}true`, { stdio: 'ignore' }) ? ' --with-deps' : '';
    console.log(`Installing with Playwright: chromium${options && ', and the libraries that it needs'} …`);
    run(`npx playwright install${options} chromium`);
  }
  return Boolean(findChromium());
}

/** Answers the names of the other engines that can't be had here. */
export function installEngines() {
  const missing = () => Object.keys(engines).filter((engine) => !isInstalled(engine));
  for (const engine of missing()) installFromSystem(engines[engine].packages);
  return missing().map((engine) => engines[engine].name);
}

/** Answers whether the README's example for nginx can be tried. */
export function installNginx() {
  if (findNginx()) return true;
  installFromSystem('nginx openssl');
  // Nobody has asked for a web server that runs from now on.
  if (findNginx()) run(`${root}systemctl disable --now nginx`, { stdio: 'ignore' });
  return Boolean(findNginx());
}
