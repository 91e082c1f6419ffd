import { personOf } from '../../doctors';
import type { PatientProfile } from '../../profile';
import type { Condition } from '../../records';
import type { RestServices } from '../../shell/requests/rest-service';
import { serverOf } from '../../shell/requests/server-of';
import type { Services } from '../../shell/services';
import { personShown } from '../../shell/storage/person-shown';
import type { BotPurpose } from './bot-run';

/** Person whose data the symptom checker uses for the answer "Myself": the account holder or a family member. */
export class Myself {
  readonly id: string;

  constructor(
    private readonly services: Services,
    { condition, thread }: BotPurpose,
  ) {
    // If the checker was opened for a medical condition, "Myself" is the person whom the application shows now.
    // Otherwise, it is the person to whom the conversation belongs. Without a conversation, it is the account holder.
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

  async #read<Value>(ofShown: () => Promise<Value>, read: (server: RestServices) => Promise<Value>): Promise<Value> {
    const isShown = () => personShown(this.services) === this.id;
    const value = isShown() ? await ofShown() : undefined;
    // The application may have changed to another person in the meantime.
    return value !== undefined && isShown() ? value : read(serverOf(this.id, this.services));
  }
}
