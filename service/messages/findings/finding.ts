import type { Specialty } from '../../demo/property-tags';
import type { Text } from '../../demo/texts';
import type { PrescribedMedicine } from '../cards/prescriptions';

type Words = 'message' | 'note';

/** What a doctor can find and do, as far as the patient's record or letters tell of it. */
export interface Finding {
  /** Doctors who look after it. */
  fields: Specialty[];
  /** words that tell of it: in the patient's conditions, unless it is enough that the patient writes of it */
  signs: Text;
  isTold?: boolean;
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
