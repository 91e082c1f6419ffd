import { publishForScripts as ofMessages } from '../../messages/names-for-scripts';
import { publishForScripts as ofRecords } from '../../records/names-for-scripts';
import type { Services } from '../../shell/services';
import { renderTemplate } from './render-template';

const features: ((services: Services) => void)[] = [ofMessages, ofRecords];

/** What only scripts of editions call, once all features are there. It arrives with their script. */
export function publishForEditions(services: Services): void {
  for (const publish of features)
    try {
      publish(services);
    } catch (error) {
      services.reports.trackError(error);
    }
  Object.assign((globalThis as { vemoraThread?: object }).vemoraThread ?? {}, { renderTemplate });
}
