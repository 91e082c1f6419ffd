import { personOf } from '../../doctors';
import type { PatientProfile } from '../../profile';
import type { Condition } from '../../records';
import type { RestServices } from '../../shell/requests/rest-service';
import { serverOf } from '../../shell/requests/server-of';
import type { Services } from '../../shell/services';
import { personShown } from '../../shell/storage/person-shown';
import type { BotPurpose } from './bot-run';

/** Who "Myself" is. The sections may show somebody else of the family, and go on doing so. */
export class Myself {
  readonly id: string;

  /** A condition belongs to whoever is shown, and a conversation to its own person; else the account holder asks. */
  constructor(
    private readonly services: Services,
    { condition, thread }: BotPurpose,
  ) {
    this.id = condition ? personShown(services) : personOf(thread?.otherParticipant?.originalShare ?? {}, services);
  }

  /** Null when nothing is known: then all is asked. */
  profile(): Promise<PatientProfile | null> {
    return this.#read(
      () => this.services.profileService.profile(),
      async ({ profile }) => (await profile.getAll())[0] ?? null,
    ).catch(() => null);
  }

  /** The active ones. Rejects with what the patient may read. */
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

  /** What the sections have of whoever they show needn't be read again. */
  async #read<Value>(ofShown: () => Promise<Value>, read: (server: RestServices) => Promise<Value>): Promise<Value> {
    const isShown = () => personShown(this.services) === this.id;
    const value = isShown() ? await ofShown() : undefined;
    return value !== undefined && isShown() ? value : read(serverOf(this.id, this.services));
  }
}
