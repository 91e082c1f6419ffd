import { config } from '../config';
import { publishHomeLists } from '../localization';
import { untilStartIsOver } from '../shell/helpers/later';
import type { Services } from '../shell/services';

/** Global names that a clinic's script uses or defines. */
interface EditionPage {
  VemoraPatientApp?: {
    customizeFunction?: unknown;
    registerUICustomization?: unknown;
    callUICustomization?(): void;
  };
}

const page = globalThis as EditionPage;

/** Returns whether a clinic's script changes this page. */
export function isCustomized(): boolean {
  const { VemoraPatientApp: api } = page;
  // A clinic's script may have run already. It has then either set `customizeFunction`, or replaced the whole
  // `VemoraPatientApp` with an object of its own. Such an object can be recognised because it lacks
  // `registerUICustomization`, which the page's own object has.
  return Boolean(config.editionScript || (api && (api.customizeFunction || !api.registerUICustomization)));
}

/** Loads all texts before a clinic's script runs, because the script may read any of them. */
export async function textsForEdition(): Promise<void> {
  // This line looks as if it loaded only the public names for editions. But the build makes this `import()` fetch the
  // file with all texts too, so the texts are there as well once the `import()` has resolved.
  if (isCustomized()) await import('./public-names/of-editions').catch(() => {});
}

/** Runs a clinic's script. If `isLate` resolves first, the application starts, and the script changes it later. */
export async function customize(services: Services, isLate: Promise<unknown>): Promise<void> {
  const { featureParts, reports } = services;
  const report = (error: unknown) => reports.trackError(error);
  const lists = () => publishHomeLists().catch(report);
  if (!isCustomized()) {
    void untilStartIsOver().then(lists);
    return;
  }
  const names = import('./public-names/of-editions').catch(report);
  // The script may use every feature.
  await Promise.all([lists(), featureParts.fetchRest()]);
  const edition = await names;
  edition?.publishForEditions(services);
  const keepTabs = edition?.guardTabs(services.app.tabStrip);
  const script = config.editionScript && runScript(config.editionScript).catch(report);
  const changes = Promise.resolve(script)
    .then(() => page.VemoraPatientApp?.callUICustomization?.())
    .catch(report);
  await Promise.race([changes, isLate]);
  keepTabs?.();
}

/** Loads and runs a script. Rejects only if the script can't be loaded. Errors inside the script are reported like all
 *  others. */
function runScript(src: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const script = Object.assign(document.createElement('script'), { src });
    script.onload = () => resolve();
    script.onerror = () => {
      const problem = `The edition's script can't be had: ${script.src}`;
      // Also written to the console, because the developers of a clinic's script look there.
      console.error(`${problem}. Change "editionScript" in config.js; files of clinic/ are at /m/…`);
      reject(new Error(problem));
    };
    document.body.append(script);
  });
}
