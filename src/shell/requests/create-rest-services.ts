import { withoutSecrets } from '../reports/error-text';
import { deleteOnce, type Operation, type Operations, updateOnce } from './change-once';
import { KeyedQueue } from './keyed-queue';
import { listReply } from './list-reply';
import type { Address, OperationName } from './operations';
import type { RequestError } from './request-error';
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

/** Creates the entity services. Each has the operations in `verbs`, such as `getOne`. */
export function createRestServices(services: { requests: Pick<Requests, 'ajax' | 'apiUrl'> }): RestServices {
  const server: Operations = {};
  const changes = new KeyedQueue();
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
    // Sends changes of the same record one after the other. On a slow connection, the first of two changes could
    // otherwise arrive last and overwrite the second.
    const inOrder = (ids: unknown[], work: () => Promise<unknown>) => changes.do([[info.name, ...ids].join('/')], work);
    const deletion = (...ids: unknown[]) => inOrder(ids, () => deleteOnce(server, info.name, ids, service.deleteOne!));
    const update = (...values: unknown[]) =>
      inOrder(values.slice(0, -1), () => updateOnce(server, info.name, values, service.updateOne!));
    server[info.name] = { ...service, deleteOne: deletion, updateOne: update };
  }
  return server as unknown as RestServices;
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
    // An unreadable reply of a successful request may contain private data, such as messages, so it isn't logged.
    const reason = status >= 200 && status < 300 ? '' : replyText;
    console.error(`service error: ${withoutSecrets(reason) || 'N/A'}; status: ${status}`);
    console.error(`service url: ${url}`);
    throw error;
  }
}
