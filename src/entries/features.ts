import { registerAssistant } from '../assistant';
import { registerCalls } from '../calls';
import { registerDoctors } from '../doctors';
import { registerDocuments } from '../documents';
import { registerMessages } from '../messages';
import { registerPayments } from '../payments';
import { registerProfile } from '../profile';
import { registerRecords } from '../records';
import type { Services } from '../shell/services';

const features: ((services: Services) => void)[] = [
  registerRecords,
  registerProfile,
  registerDoctors,
  registerMessages,
  registerCalls,
  registerPayments,
  registerAssistant,
  registerDocuments,
];

/** Each feature of the home page starts what it needs. One that can't is reported, and the others go on. */
export function registerFeatures(services: Services): void {
  for (const register of features)
    try {
      register(services);
    } catch (error) {
      services.reports.trackError(error);
    }
  services.moduleService.endRegistration();
}
