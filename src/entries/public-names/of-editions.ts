import { publishForScripts as ofAssistant } from '../../assistant/names-for-scripts';
import { publishForScripts as ofBooking } from '../../booking/names-for-scripts';
import { publishForScripts as ofCalls } from '../../calls/names-for-scripts';
import { publishForScripts as ofDoctors } from '../../doctors/names-for-scripts';
import { publishForScripts as ofMessages } from '../../messages/names-for-scripts';
import { publishForScripts as ofProfile } from '../../profile/section/names-for-scripts';
import { publishForScripts as ofRecords } from '../../records/names-for-scripts';
import { addNames } from '../../shell/helpers/add-names';
import { untilLineIsFree } from '../../shell/helpers/later';
import type { Services } from '../../shell/services';

export { guardTabs } from './guard-tabs';

import { fetchRenderer, renderTemplate } from './render-template';
import { followTabElements } from './tab-elements';

const features: ((services: Services) => void)[] = [
  ofProfile,
  ofRecords,
  ofDoctors,
  ofBooking,
  ofMessages,
  ofCalls,
  ofAssistant,
];

/** Publishes the names that only clinics' scripts use. It is called after all features have loaded. Pages without
 *  such a script never load this module. */
export function publishForEditions(services: Services): void {
  for (const publish of features)
    try {
      publish(services);
    } catch (error) {
      services.reports.trackError(error);
    }
  const { appState, payloadQueue, serviceHooks } = services;
  addNames(serviceHooks, {
    get isAppRunning() {
      return appState.isRunning;
    },
    postponedNotifications: payloadQueue.waiting,
  });
  Object.assign((globalThis as { vemoraThread?: object }).vemoraThread ?? {}, { renderTemplate });
  // Prefetches the renderer. An error is ignored, because the renderer is fetched again when it is needed.
  void Promise.allSettled([untilLineIsFree().then(fetchRenderer)]);
  followTabElements(services);
}
