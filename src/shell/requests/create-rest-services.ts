import { withoutSecrets } from '../reports/error-text';
import { listReply } from './list-reply';
import type { Address, OperationName } from './operations';
import { RequestError } from './request-error';
import type { RequestOptions, Requests } from './requests';
import { allServices, restRequest, type ServiceInfo, verbs } from './rest-operation';
import type { RestServices } from './rest-service';

interface OwnService extends ServiceInfo {
  name: OperationName;
  children?: OperationName[];
}

export const declarations: OwnService[] = [
  { name: 'condition', children: ['symptom', 'note'] },
  { name: 'treatment', children: ['treatmentItem'] },
  { name: 'profile', children: ['labResult'] },
  { name: 'action' },
  { name: 'treatmentEfficiency' },
  { name: 'vitalArchive' },
  { name: 'image' },
  { name: 'feedback' },
  { name: 'message', secured: true },
  { name: 'share', secured: true, timeouts: { '/all{0}': 20_000 } },
];

const LISTS = ['getWhere', 'getAll'];

type Operation = (...values: unknown[]) => Promise<unknown>;

/** The entity services, each with one operation for each verb. */
export function createRestServices(services: { requests: Pick<Requests, 'ajax' | 'apiUrl'> }): RestServices {
  const server: Record<string, Record<string, Operation>> = {};
  for (const { info, level } of allServices(declarations)) {
    const operations = Object.entries(verbs).map(([name, verb]): [string, Operation] => [
      name,
      async (...values) => {
        const { path, options } = restRequest(info, level, verb, values);
        const reply = await sendOperation(services.requests, services.requests.apiUrl(path), options);
        return LISTS.includes(name) ? listReply(reply) : reply;
      },
    ]);
    const service = Object.fromEntries(operations);
    server[info.name] = { ...service, deleteOne: (...ids) => deleteOnce(service, ids) };
  }
  // Features type the services that they use.
  return server as unknown as RestServices;
}

/** What is gone can't be deleted again: whoever tries reads of a failure each time. So after a failure the service is asked
 *  whether it still has the record. */
async function deleteOnce({ deleteOne, getWhere }: Record<string, Operation>, ids: unknown[]): Promise<unknown> {
  try {
    return await deleteOne!(...ids);
  } catch (error) {
    if (!(error instanceof RequestError) || error.isTimeout) throw error;
    const left = (await getWhere!(...ids.slice(0, -1), { _id: ids.at(-1) }).catch(() => [error])) as unknown[];
    if (left.length) throw error;
    return '';
  }
}

export async function sendOperation(
  requests: Pick<Requests, 'ajax'>,
  url: Address,
  options: RequestOptions,
): Promise<unknown> {
  try {
    return await requests.ajax(url, options);
  } catch (error) {
    const { replyText, status } = error as RequestError;
    // An unreadable success holds what the user may read and nobody else, such as messages.
    const reason = status >= 200 && status < 300 ? '' : replyText;
    console.error(`service error: ${withoutSecrets(reason) || 'N/A'}; status: ${status}`);
    console.error(`service url: ${url}`);
    throw error;
  }
}
