import { isRefused, RequestError } from './request-error';

export type Operation = (...values: unknown[]) => Promise<unknown>;

/** functions that send requests, by the kind of record and the name of the operation, such as "deleteOne" */
export type Operations = Record<string, Record<string, Operation>>;

interface Entity extends Record<string, unknown> {
  _id: string;
}

/** Reads all existing records of one kind. Used to look for a single record, because most kinds can't be requested
 *  singly. Resolves with undefined if the parent record is missing. */
type Look = (server: Operations, parentId: unknown) => Promise<Entity[] | undefined>;

const list = async (reading: Promise<unknown>) => (await reading) as Entity[];

/** Returns the records in the field `children` of a parent record. The field is missing if the parent has never had
 *  such records. */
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

/** Idempotent deletion. If a record is already gone, the service answers its deletion with an error. So after an error,
 *  this function reads the service's records, and resolves if the record isn't among them. After a time-out, it rejects
 *  without reading them, because the service may still be working on the deletion. `ids` has the parent's id, if there
 *  is a parent, and then the record's id. */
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

/** Returns whether the service answers requests for single records of this kind. Such a record is complete, while
 *  records in a list can lack some fields. */
const isAnswered = (kind: string): boolean => kind === 'condition' || kind === 'share';

/** Idempotent update. After an error, this function reads the record from the service, and resolves if the record has
 *  all values that were sent. In two cases it rejects without reading the record: after a refusal, because nothing was
 *  stored, and after a time-out, because the service may still be working on the change. `values` has the parent's id,
 *  if there is a parent, then the record's id, and then the changed fields. */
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

/** Returns whether a record has all values that were sent. The service may store a single value, such as that of a lab
 *  test, as a list with one element. */
export const hasAll = (record: object, fields: object): boolean =>
  Object.entries(fields).every(([name, value]) => {
    const kept = JSON.stringify(record[name as keyof typeof record]);
    return kept === JSON.stringify(value) || kept === JSON.stringify([value]);
  });
