import { config } from '../config';
import { publishHomeLists } from '../localization';
import { untilStartIsOver } from '../shell/helpers/later';
import type { Services } from '../shell/services';

/** What scripts of an edition find on the page, or have put there themselves. */
interface EditionPage {
  VemoraPatientApp?: {
    customizeFunction?: unknown;
    registerUICustomization?: unknown;
    callUICustomization?(): void;
  };
}

const page = globalThis as EditionPage;

/** An object of the edition's own is there for nothing else. */
export function isCustomized(): boolean {
  const { VemoraPatientApp: api } = page;
  return Boolean(config.editionScript || (api && (api.customizeFunction || !api.registerUICustomization)));
}

/** Scripts of an edition may read any text from the first moment on. Texts arrive with the first code that comes later. */
export async function textsForEdition(): Promise<void> {
  if (isCustomized()) await import('./public-names/of-editions').catch(() => {});
}

/** Lets an edition change the application. Its script may use all that any feature publishes, so everything is there
 *  first; a page without one doesn't wait. What fails costs that step, not the start. Once it `isLate` the application runs,
 *  and the edition changes it all the same. */
export async function customize(services: Services, isLate: Promise<unknown>): Promise<void> {
  const { featureParts, reports } = services;
  const report = (error: unknown) => reports.trackError(error);
  const lists = () => publishHomeLists().catch(report);
  if (!isCustomized()) {
    void untilStartIsOver().then(lists);
    return;
  }
  const names = import('./public-names/of-editions').catch(report);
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

/** Its own faults reach the page as those of any script. */
function runScript(src: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const script = Object.assign(document.createElement('script'), { src });
    script.onload = () => resolve();
    script.onerror = () => {
      const problem = `The edition's script can't be had: ${script.src}`;
      // Whoever tries a new edition looks there.
      console.error(`${problem}. Change "editionScript" in config.js; files of clinic/ are at /m/…`);
      reject(new Error(problem));
    };
    document.body.append(script);
  });
}
