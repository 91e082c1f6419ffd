import { isRefused, RequestError } from './request-error';

export type Operation = (...values: unknown[]) => Promise<unknown>;

/** by the kind of record, then by what is done with it */
export type Operations = Record<string, Record<string, Operation>>;

interface Entity extends Record<string, unknown> {
  _id: string;
}

/** Lists in which the service shows a record for as long as it exists: it answers hardly any question for a single one.
 *  Without an answer nobody knows. */
type Look = (server: Operations, parentId: unknown) => Promise<Entity[] | undefined>;

const list = async (reading: Promise<unknown>) => (await reading) as Entity[];

/** One that never had any may come without a list. */
const inside = (parent: Entity | null | undefined, children: string) =>
  parent ? ((parent[children] ?? []) as Entity[]) : undefined;

const inCondition =
  (children: string): Look =>
  async ({ condition }, id) =>
    inside((await condition!.getOne!(id)) as Entity | null, children);

const looks: Record<string, Look> = {
  condition: ({ condition }) => list(condition!.getAll!({ select: '_id name dateCreated dateUpdated isActive' })),
  symptom: inCondition('symptoms'),
  note: inCondition('notes'),
  treatmentItem: async ({ treatment }, id) => {
    const treatments = await list(treatment!.getWhere!({ isActive: true }));
    return inside(
      treatments.find(({ _id }) => _id === id),
      'items',
    );
  },
  labResult: async ({ profile }) => inside((await list(profile!.getAll!()))[0], 'labResults'),
  profile: ({ profile }) => list(profile!.getAll!()),
  image: ({ image }) => list(image!.getWhere!({ isRecording: { $ne: true } })),
  share: ({ share }) => list(share!.getAll!()),
};

/** What is gone can't be deleted again: whoever tries reads of a failure each time. So after a failure it counts as deleted
 *  when the service shows it no more. `ids`: of the parent, if it has one, and of the record. */
export async function deleteOnce(server: Operations, kind: string, ids: unknown[], send: Operation): Promise<unknown> {
  try {
    return await send(...ids);
  } catch (error) {
    if (!(error instanceof RequestError) || error.isTimeout) throw error;
    const shown = await looks[kind]?.(server, ids[0]).catch(() => undefined);
    if (!shown || shown.some(({ _id }) => _id === ids.at(-1))) throw error;
    return '';
  }
}

/** Records that the service answers by themselves: the lists above don't have all of them. */
const isAnswered = (kind: string): boolean => kind === 'condition' || kind === 'share';

/** What was stored must not pass for lost, nor be measured or written again. So without a clear answer a change counts as made
 *  when the service's record has all that was sent. `values`: the ids, as above, and the changed fields. */
export async function updateOnce(
  server: Operations,
  kind: string,
  values: unknown[],
  send: Operation,
): Promise<unknown> {
  try {
    return await send(...values);
  } catch (error) {
    if (!(error instanceof RequestError) || error.isTimeout || isRefused(error)) throw error;
    const [id, fields] = values.slice(-2);
    const look = isAnswered(kind)
      ? server[kind]!.getOne!(id).then((record) => [record])
      : looks[kind]?.(server, values[0]);
    const shown = (await look?.catch(() => undefined)) as Entity[] | undefined;
    const record = shown?.find(({ _id }) => _id === id);
    if (!record || !hasAll(record, fields as object)) throw error;
    return record;
  }
}

/** Whether a record says all that was sent. What is sent alone, such as the value of a single test, may be kept as a list. */
export const hasAll = (record: object, fields: object): boolean =>
  Object.entries(fields).every(([name, value]) => {
    const kept = JSON.stringify(record[name as keyof typeof record]);
    return kept === JSON.stringify(value) || kept === JSON.stringify([value]);
  });
