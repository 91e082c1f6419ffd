/*
 * Hands the shared `services` to the `register` function of one feature after another, in the
 * order of the list. After the last one it tells `moduleService` that registration has ended. A
 * new feature takes part once its function is in the list.
 */
import { registerAssistant } from '../assistant/register';
import { registerBooking } from '../booking/register';
import { registerCalls } from '../calls/register';
import { registerDoctors } from '../doctors/register';
import { registerDocuments } from '../documents/register';
import { registerMessages } from '../messages/register';
import { registerPayments } from '../payments/register';
import { registerProfile } from '../profile/register';
import { registerRecords } from '../records/register';
import type { Services } from '../shell/services';

const features: ((services: Services) => void)[] = [
  registerProfile,
  registerRecords,
  registerDoctors,
  registerBooking,
  registerMessages,
  registerCalls,
  registerPayments,
  registerAssistant,
  registerDocuments,
];

/** Registers all features of the home page. If one of them fails, the error is reported and the others continue. */
export function registerFeatures(services: Services): void {
  for (const register of features)
    try {
      register(services);
    } catch (error) {
      services.reports.trackError(error);
    }
  // Stands outside the `try` and after the loop, so it is reached once, even if a feature has
  // failed.
  services.moduleService.endRegistration();
}
