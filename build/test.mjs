// npm test: everything that must hold. Ends with the number of tests that passed and failed.
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build, buildForPhone, installChromium, installEngines, installPackages, run } from './setup.mjs';

const results = mkdtempSync(join(tmpdir(), 'patient-app-'));
const unitResults = join(results, 'unit.json');
const browserResults = join(results, 'browser.json');
const total = { passed: 0, failed: 0 };
/** engines in which nothing was tried */
let leftOut = [];

function read(file) {
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    // The run ended before it could write anything; its step counts as failed.
    return {};
  }
}

/** A step that fails without a failed test, such as the build, counts as one failure. */
function step(title, work, count) {
  console.log(`\n— ${title}`);
  const isGood = work();
  const { passed = 0, failed = 0 } = count?.() ?? {};
  total.passed += passed;
  total.failed += isGood ? failed : Math.max(failed, 1);
  return isGood;
}

function browserTests() {
  if (!installChromium()) {
    console.error('There is no Chromium here. Install it, or say where it is: CHROMIUM=/path/to/chromium npm test');
    total.failed += 1;
    return;
  }
  leftOut = installEngines();
  const env = { ...process.env, PLAYWRIGHT_JSON_OUTPUT_FILE: browserResults };
  const reporters = `${process.env.CI ? 'line' : 'list'},json`;
  step(
    'Browser tests',
    // A test that needed another try is named at the end of the run.
    () => run(`npx playwright test --retries=2 --reporter=${reporters}`, { env }),
    () => {
      const { expected = 0, flaky = 0, unexpected = 0 } = read(browserResults).stats ?? {};
      return { passed: expected + flaky, failed: unexpected };
    },
  );
}

installPackages();
step('Format, lint, import rules', () => run('npm run --silent lint'));
step('Types', () => run('npm run --silent types'));
step(
  'Unit tests',
  () => run(`npx vitest run --reporter=default --reporter=json --outputFile.json=${unitResults}`),
  () => {
    const { numPassedTests, numFailedTests } = read(unitResults);
    return { passed: numPassedTests, failed: numFailedTests };
  },
);
const isBuilt = step('Build', build);
if (step('Build for phones', buildForPhone) && isBuilt) browserTests();

if (leftOut.length) console.warn(`\nLeft out, since this system can't install it: ${leftOut.join(', ')}`);
console.log(`\n${total.passed} passed, ${total.failed} failed`);
process.exit(total.failed > 0 ? 1 : 0);
