// Prepares a fresh checkout. This runs before any package is installed, so it may only use Node itself.
import { spawn, spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { engines, findChromium, findCommand, findNginx, isInstalled } from './browsers.mjs';

/** Runs a command and shows its output. Returns whether it succeeded. */
export function run(command, options = {}) {
  const { status } = spawnSync(command, { shell: true, stdio: 'inherit', ...options });
  return status === 0;
}

/** Runs a command in parallel with others. After its end, resolves with its whole output, and with `isGood`, which is
 *  true if the command succeeded. */
export const runBeside = (command, options = {}) =>
  new Promise((resolve) => {
    const child = spawn(command, { shell: true, stdio: ['ignore', 'pipe', 'pipe'], ...options });
    const parts = [];
    for (const stream of [child.stdout, child.stderr]) stream.on('data', (part) => parts.push(part));
    child.on('close', (status) => resolve({ isGood: status === 0, output: Buffer.concat(parts) }));
  });

/** Prints an instruction for the user, and ends the process. */
export function give(up) {
  console.error(up);
  process.exit(1);
}

export const build = (start = run) => start('npx vite build --logLevel warn');
/** Allows scripts of any host, because the build doesn't know the address of the local service. */
export const buildForPhone = (start = run) =>
  start('npx vite build --mode phone --logLevel warn', { env: { SCRIPT_HOSTS: 'http://*:*', ...process.env } });

const packagesIn = (list) => (existsSync(list) ? JSON.parse(readFileSync(list, 'utf8')).packages : {});

/** Returns whether an optional package contains compiled code for this machine. */
function isForThisMachine({ os, cpu, libc }) {
  process.report.excludeNetwork = true;
  const ownLibc = () => (process.report.getReport().header.glibcVersionRuntime ? 'glibc' : 'musl');
  return os?.includes(process.platform) && cpu?.includes(process.arch) && (!libc || libc.includes(ownLibc()));
}

/** Returns whether all packages have the versions of package-lock.json. */
function hasPackages() {
  const installed = packagesIn('node_modules/.package-lock.json');
  // Checks the optional packages for this machine, too, because the build needs their compiled code.
  return Object.entries(packagesIn('package-lock.json')).every(
    ([path, wanted]) =>
      path === '' || installed[path]?.version === wanted.version || (wanted.optional && !isForThisMachine(wanted)),
  );
}

/** Returns whether the build tool supports this version of Node. The same versions are in package.json. */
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

/** prefix for commands that only root may run */
const root = process.getuid?.() === 0 ? '' : 'sudo -n ';

/** Installs system packages with apt-get, if the system has it and allows it. Each choice is a list of packages. The
 *  first choice that can be installed is used. */
function installFromSystem(...choices) {
  if (!findCommand('apt-get')) return;
  console.log(`Installing with apt-get: ${choices[0]} …`);
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  const installs = choices.map((packages) => `${root}apt-get install -y -qq ${packages}`);
  run(`${root}apt-get update -qq && (${installs.join(' || ')})`, { stdio: 'ignore', env });
}

/** Installs a browser for the tests if there is none, with apt-get or Playwright. Returns whether there is one now. */
export function installChromium() {
  if (!findChromium()) installFromSystem('chromium chromium-headless-shell', 'chromium');
  if (!findChromium()) {
    // On Debian and Ubuntu, libraries of the browser may be missing as well. Only root may install them.
    const options = findCommand('apt-get') && run(`${root}true`, { stdio: 'ignore' }) ? ' --with-deps' : '';
    console.log(`Installing with Playwright: chromium${options && ', and the libraries that it needs'} …`);
    run(`npx playwright install${options} chromium`);
  }
  return Boolean(findChromium());
}

/** Installs the other browser engines. Returns the names of those that can't be installed here. */
export function installEngines() {
  const missing = () => Object.keys(engines).filter((engine) => !isInstalled(engine));
  for (const engine of missing()) installFromSystem(engines[engine].packages);
  return missing().map((engine) => engines[engine].name);
}

/** Installs nginx, to test the example in `docs/server.md`. Returns whether nginx is installed now. */
export function installNginx() {
  if (findNginx()) return true;
  installFromSystem('nginx openssl');
  // Turns off the web server that the installation starts, because nobody has asked for it.
  if (findNginx()) run(`${root}systemctl disable --now nginx`, { stdio: 'ignore' });
  return Boolean(findNginx());
}
