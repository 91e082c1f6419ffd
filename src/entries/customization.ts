import { publishHomeLists } from '../localization';
import type { Services } from '../shell/services';
import { whenIdle } from './when-idle';

/** What scripts of an edition have made of the page's object for them. */
interface ClientApi {
  customizeFunction?: unknown;
  registerUICustomization?: unknown;
  callUICustomization?(): void;
}

/** Lets an edition change the application. Its script may use all that any feature publishes, so everything is there
 *  first; a page without one doesn't wait. */
export async function customize({ featureParts, reports }: Pick<Services, 'featureParts' | 'reports'>): Promise<void> {
  const lists = () => publishHomeLists().catch((error) => reports.trackError(error));
  const { VemoraPatientApp: api } = globalThis as { VemoraPatientApp?: ClientApi };
  // An object of the edition's own is there for nothing else.
  const isCustomized = api && (api.customizeFunction || !api.registerUICustomization);
  if (!isCustomized) {
    void whenIdle(lists);
    return;
  }
  await Promise.all([lists(), featureParts.fetchRest()]);
  try {
    api.callUICustomization?.();
  } catch (error) {
    reports.trackError(error);
  }
}
