import { personOf } from '../../doctors';
import type { PatientProfile } from '../../profile';
import type { Condition } from '../../records';
import type { RestServices } from '../../shell/requests/rest-service';
import { serverOf } from '../../shell/requests/server-of';
import type { Services } from '../../shell/services';
import { personShown } from '../../shell/storage/person-shown';
import type { BotPurpose } from './bot-run';

/** Person whom the user means by "Myself" in the symptom checker. This can be another person than the family member
 *  whose records the application shows at the moment. */
export class Myself {
  readonly id: string;

  /** Finds out which person is meant. If a `condition` is checked, it is the person shown in the application's
   *  sections. In a conversation (`thread`), it is the person to whom the conversation belongs. Otherwise, it is the
   *  account holder. */
  constructor(
    private readonly services: Services,
    { condition, thread }: BotPurpose,
  ) {
    this.id = condition ? personShown(services) : personOf(thread?.otherParticipant?.originalShare ?? {}, services);
  }

  /** Resolves with the person's profile, or with null if there is none or it can't be read. The checker then asks for
   *  all details. */
  profile(): Promise<PatientProfile | null> {
    return this.#read(
      () => this.services.profileService.profile(),
      async ({ profile }) => (await profile.getAll())[0] ?? null,
    ).catch(() => null);
  }

  /** Resolves with the active conditions. Rejects with an error message for the patient, or with a `RequestError`. */
  conditions(): Promise<readonly Condition[]> {
    const { active } = this.services.conditionRecords;
    return this.#read(
      async () => {
        const conditions = await active.refresh();
        if (active.problem && !conditions.length) throw active.problem;
        return conditions;
      },
      async ({ condition }) => (await condition.getWhere({ isActive: true })).map((one) => active.decode(one)),
    );
  }

  /** Resolves with records of the person with the id `this.id`. If the application shows this person, `ofShown` returns
   *  the records that it has loaded. Otherwise, `read` requests the records from the service. */
  async #read<Value>(ofShown: () => Promise<Value>, read: (server: RestServices) => Promise<Value>): Promise<Value> {
    const isShown = () => personShown(this.services) === this.id;
    const value = isShown() ? await ofShown() : undefined;
    return value !== undefined && isShown() ? value : read(serverOf(this.id, this.services));
  }
}
