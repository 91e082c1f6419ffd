import assistant from './assistant/en';
import booking from './booking/en';
import calls from './calls/en';
import common from './common/en';
import doctors from './doctors/en';
import documents from './documents/en';
import mails from './mails/en';
import messages from './messages/en';
import payments from './payments/en';
import profile from './profile/en';
import records from './records/en';
import signin from './signin/en';
import vitals from './vitals/en';

/** The order in which the tables of every language are put together. */
export const subjects = {
  common,
  signin,
  profile,
  messages,
  calls,
  doctors,
  booking,
  payments,
  assistant,
  records,
  documents,
  mails,
  vitals,
};

/** The base that every other language is laid over. Pages get a merged table from the build and never import this. */
export const english = {
  ...common,
  ...signin,
  ...profile,
  ...messages,
  ...calls,
  ...doctors,
  ...booking,
  ...payments,
  ...assistant,
  ...records,
  ...documents,
  ...mails,
  ...vitals,
};

export type TextTable = typeof english;
