import type { Specialty } from '../../demo/property-tags';
import type { Text } from '../../demo/texts';
import type { PrescribedMedicine } from '../cards/prescriptions';

type Words = 'message' | 'note';

/** Data and texts for an illness in the patient's record. The texts contain nothing that only an examination could
 *  show, because nobody has examined the patient. */
export interface Finding {
  /** specialties that treat the illness */
  fields: Specialty[];
  /** name of the illness in the record */
  name: Text;
  description: Text;
  advice: Text;
  /** time after which the doctor wants to see the patient again */
  followup: Text;
  plan: { name: Text; description: Text };
  referral: { to: Specialty } & Record<Words, Text>;
  /** dosages of medicines that the patient may take already, by the medicine's id; the doctor prescribes these again */
  renewed?: Record<string, Text>;
  /** medicines for patients who take none of those in `renewed` yet */
  medicines?: PrescribedMedicine[];
  /** key of the care protocol for this illness */
  app?: string;
}
