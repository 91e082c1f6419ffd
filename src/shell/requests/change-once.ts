import { isRefused, RequestError } from './request-error';

export type Operation = (...values: unknown[]) => Promise<unknown>;

/** functions that send requests, by the kind of record and the name of the operation, such as "deleteOne" */
export type Operations = Record<string, Record<string, Operation>>;

interface Entity extends Record<string, unknown> {
  _id: string;
}

/** Reads all records of one kind. Resolves with undefined if their parent record is missing. */
type Look = (server: Operations, parentId: unknown) => Promise<Entity[] | undefined>;

const list = async (reading: Promise<unknown>) => (await reading) as Entity[];

/** Returns the records that `parent` contains in its field `children`, for example in "symptoms". The field may be
 *  missing if there have never been such records. The list is then empty. Returns undefined if there is no parent
 *  record. */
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

/** Idempotent deletion: resolves after an error if the record is already gone. After a time-out it always rejects,
 *  because the service may still be deleting the record. */
export async function deleteOnce(server: Operations, kind: string, ids: unknown[], send: Operation): Promise<unknown> {
  try {
    return await send(...ids);
  } catch (error) {
    if (!(error instanceof RequestError) || error.isTimeout) throw error;
    // `ids` has the parent's id, if the record has a parent, and then the record's id.
    const shown = await looks[kind]?.(server, ids[0]).catch(() => undefined);
    if (!shown || shown.some(({ _id }) => _id === ids.at(-1))) throw error;
    return '';
  }
}

const isAnswered = (kind: string): boolean => kind === 'condition' || kind === 'share';

/** Sends an idempotent update, which may safely be sent twice. If the request fails, the service may have stored the
 *  values nevertheless, for example if only its reply was lost. So the record is read again, and if it contains all
 *  values that were sent, the update counts as successful. */
export async function updateOnce(
  server: Operations,
  kind: string,
  values: unknown[],
  send: Operation,
): Promise<unknown> {
  try {
    return await send(...values);
  } catch (error) {
    // In three cases, the error is thrown immediately, and the record isn't read. If the error isn't a `RequestError`,
    // the request was never sent. After a time-out, the service may still be storing the values. If the service has
    // refused the update, nothing was stored.
    if (!(error instanceof RequestError) || error.isTimeout || isRefused(error)) throw error;
    // Takes the last two values, because the id of a parent record may come first.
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
