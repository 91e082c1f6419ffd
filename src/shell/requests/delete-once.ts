import { RequestError } from './request-error';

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
