// npm test: runs all checks and tests. At the end, it prints how many tests passed, failed and needed another try.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import {
  build,
  buildForPhone,
  installChromium,
  installEngines,
  installNginx,
  installPackages,
  run,
  runBeside,
} from './setup.mjs';

const results = mkdtempSync(join(tmpdir(), 'patient-app-'));
process.on('exit', () => rmSync(results, { recursive: true }));
const unitResults = join(results, 'unit.json');
const browserResults = join(results, 'browser.json');
const total = { passed: 0, failed: 0, triedAgain: 0 };

function read(file) {
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    // The test run ended before it could write its results. Its exit code already counts it as failed.
    return {};
  }
}

/** Adds the results of a step to the total. A step that fails without a failed test, such as the build, counts as one
 *  failure. */
function count(isGood, { passed = 0, failed = 0, triedAgain = 0 } = {}) {
  total.passed += passed;
  total.failed += isGood ? failed : Math.max(failed, 1);
  total.triedAgain += triedAgain;
  return isGood;
}

/** Returns a function that runs a command, prints its output and counts the results from `tests`. */
const step = (title, tests) => async (command, options) => {
  const { isGood, output } = await runBeside(command, options);
  console.log(`\n— ${title}: ${isGood ? 'good' : 'failed'}`);
  process.stdout.write(output);
  return count(isGood, tests?.());
};

function unitTests() {
  const { numPassedTests, numFailedTests } = read(unitResults);
  return { passed: numPassedTests, failed: numFailedTests };
}

function browserTests() {
  console.log('\n— Browser tests');
  const env = { ...process.env, PLAYWRIGHT_JSON_OUTPUT_FILE: browserResults };
  const reporters = `${process.env.CI ? 'line' : 'list'},json`;
  const isGood = run(`npx playwright test --retries=2 --reporter=${reporters}`, { env });
  const { expected = 0, flaky = 0, unexpected = 0 } = read(browserResults).stats ?? {};
  count(isGood, { passed: expected + flaky, failed: unexpected, triedAgain: flaky });
}

installPackages();
const hasChromium = installChromium();
/** browser engines and other programs whose tests are skipped */
const leftOut = installEngines();
if (!installNginx()) leftOut.push('nginx');

// These steps run in parallel, because most of them can use only one processor.
const [isBuilt, isBuiltForPhone] = await Promise.all([
  build(step('Build')),
  buildForPhone(step('Build for phones')),
  step('Types')('npm run --silent types'),
  step('Format, lint, import rules')('npm run --silent lint'),
  step(
    'Unit tests',
    unitTests,
  )(`npx vitest run --silent=passed-only --reporter=default --reporter=json --outputFile.json=${unitResults}`),
]);

if (!hasChromium) {
  console.error('There is no Chromium here. Install it, or say where it is: CHROMIUM=/path/to/chromium npm test');
  count(false);
} else if (isBuilt && isBuiltForPhone) browserTests();

if (leftOut.length) console.warn(`\nLeft out, since this system can't install it: ${leftOut.join(', ')}`);
console.log(`\n${total.passed} passed, ${total.failed} failed`);
console.log(`${total.triedAgain} needed another try`);
process.exit(total.failed > 0 ? 1 : 0);
