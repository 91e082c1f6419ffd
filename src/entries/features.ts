import { registerAssistant } from '../assistant';
import { registerCalls } from '../calls';
import { registerDoctors } from '../doctors';
import { registerDocuments } from '../documents';
import { registerMessages } from '../messages';
import { registerPayments } from '../payments';
import { registerProfile } from '../profile';
import { registerRecords } from '../records';
import type { Services } from '../shell/services';

/** The features of the home page, each with what it starts. */
export const features: ((services: Services) => void)[] = [
  registerRecords,
  registerProfile,
  registerDoctors,
  registerMessages,
  registerCalls,
  registerPayments,
  registerAssistant,
  registerDocuments,
];
