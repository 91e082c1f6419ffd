/*
 * Gathers the functions that register routes into one list and defines the type they share. A
 * feature takes the Fastify instance and the world, returns nothing and works by adding routes,
 * whose handlers go on using that same world. Feature files such as `devices` import `Feature`
 * back from here, but only as a type, so this circle of imports is gone at run time. A new feature
 * needs an import and an entry in the list, because the import alone registers nothing.
 */
import type { FastifyInstance } from 'fastify';
import { identityRoutes } from '../identity';
import type { World } from '../world';
import { account } from './account';
import { appLinks } from './app-links';
import { callLines } from './call-lines';
import { calls } from './calls';
import { cases } from './cases';
import { conditions } from './conditions';
import { control } from './control';
import { demo } from './demo';
import { desktopUpload } from './desktop-upload';
import { devices } from './devices';
import { directory } from './directory';
import { doctors } from './doctors';
import { documents } from './documents';
import { downloads } from './downloads';
import { entities } from './entities';
import { essentials } from './essentials';
import { events } from './events';
import { family } from './family';
import { forms } from './forms';
import { groupChats } from './group-chats';
import { keys } from './keys';
import { labs } from './labs';
import { loginForms } from './login-forms';
import { medicalInformation } from './medical-information';
import { medicines } from './medicines';
import { menu } from './menu';
import { mergePages } from './merge-pages';
import { messages } from './messages';
import { pages } from './pages';
import { partnerBooking } from './partner-booking';
import { partnerSignIn } from './partner-sign-in';
import { payments } from './payments';
import { pictures } from './pictures';
import { prescriptions } from './prescriptions';
import { profile } from './profile';
import { protocols } from './protocols';
import { providers } from './providers';
import { referrals } from './referrals';
import { registration } from './registration';
import { reports } from './reports';
import { secondFactor } from './second-factor';
import { signInRoutes } from './sign-in';
import { sitePages } from './site-pages';
import { suggestions } from './suggestions';
import { symptomChecker } from './symptom-checker';
import { terms } from './terms';
import { userDataRoutes } from './user-data';
import { voiceMessages } from './voice-messages';
import { vouchers } from './vouchers';

/** Registers the routes of one subject, such as payments. */
export type Feature = (app: FastifyInstance, world: World) => void;

export const features: Feature[] = [
  pages,
  userDataRoutes,
  entities,
  conditions,
  medicines,
  medicalInformation,
  symptomChecker,
  identityRoutes,
  signInRoutes,
  partnerSignIn,
  providers,
  registration,
  essentials,
  loginForms,
  secondFactor,
  profile,
  family,
  labs,
  doctors,
  directory,
  partnerBooking,
  protocols,
  vouchers,
  payments,
  cases,
  appLinks,
  messages,
  voiceMessages,
  referrals,
  prescriptions,
  forms,
  groupChats,
  events,
  devices,
  account,
  keys,
  terms,
  suggestions,
  pictures,
  mergePages,
  documents,
  desktopUpload,
  calls,
  callLines,
  downloads,
  menu,
  reports,
  sitePages,
  demo,
  control,
];
