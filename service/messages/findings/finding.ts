import type { Specialty } from '../../demo/property-tags';
import type { Text } from '../../demo/texts';
import type { PrescribedMedicine } from '../cards/prescriptions';

type Words = 'message' | 'note';

/** What a doctor says and does about an illness that stands in the patient's record. Nobody has examined anybody: so it says
 *  nothing that only an examination could tell. */
export interface Finding {
  /** Doctors who look after it. */
  fields: Specialty[];
  /** as the record calls it */
  name: Text;
  description: Text;
  advice: Text;
  /** until the doctor looks at it again */
  followup: Text;
  plan: { name: Text; description: Text };
  referral: { to: Specialty } & Record<Words, Text>;
  /** medicines of the record that these doctors renew, by their id in the catalogue, with how they are taken */
  renewed?: Record<string, Text>;
  /** for those who take nothing of it yet */
  medicines?: PrescribedMedicine[];
  /** name of the care protocol that goes with it */
  app?: string;
}
