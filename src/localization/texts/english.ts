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

/** English texts by subject. The other languages have tables for the same subjects. */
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

/** All English texts. They fill the gaps of every other language. Pages never import them, because the build gives each
 *  page a merged table. */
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
