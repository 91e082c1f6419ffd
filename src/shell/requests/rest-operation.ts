import type { ApiPath } from './operations';
import { JSON_TYPE, type RequestOptions } from './requests';
import { fillPath, segment } from './rest-path';
import type { RestService } from './rest-service';

/** describes the requests for one kind of record */
export interface ServiceInfo {
  /** first segment of the path */
  name: string;
  /** kinds of records that belong to a record of this kind */
  children?: (string | ServiceInfo)[];
  /** true: each request sends the user's private key */
  secured?: boolean;
  /** HTTP methods, in lower case, whose requests send the private key */
  securedVerbs?: string[];
  /** time-outs in milliseconds, by the pattern of the operation, such as "/all{0}" */
  timeouts?: Record<string, number>;
}

/** Returns the declared services and their `children` in one list. `level` is 0 for a service without a parent. */
export const allServices = (
  declarations: (string | ServiceInfo)[],
  level = 0,
): { declaration: string | ServiceInfo; info: ServiceInfo; level: number }[] =>
  declarations.flatMap((declaration) => {
    const info = typeof declaration === 'string' ? { name: declaration } : declaration;
    return [{ declaration, info, level }, ...allServices(info.children ?? [], level + 1)];
  });

export interface Verb {
  method: NonNullable<RequestOptions['method']>;
  /** End of the path. Each placeholder is replaced by "/" and a value: "/one{0}" becomes "/one/5" for the id 5. */
  pattern: string;
}

export const verbs: Record<keyof RestService, Verb> = {
  add: { method: 'POST', pattern: '' },
  getOne: { method: 'GET', pattern: '/one{0}{1}' },
  getWhere: { method: 'GET', pattern: '/where{0}{1}' },
  getAll: { method: 'GET', pattern: '/all{0}' },
  updateOne: { method: 'PUT', pattern: '{0}' },
  deleteOne: { method: 'DELETE', pattern: '{0}' },
  deleteAll: { method: 'DELETE', pattern: '' },
};

export const isSecured = ({ secured, securedVerbs }: ServiceInfo, method: string): boolean =>
  Boolean(secured || securedVerbs?.includes(method.toLowerCase()));

/** Creates the request of one operation. `values` are the ids of the parents, one for each level, then the values for
 *  the pattern, then the body. */
export function restRequest(
  info: ServiceInfo,
  level: number,
  { method, pattern }: Verb,
  values: unknown[],
): { path: ApiPath; options: RequestOptions } {
  const parents = values.slice(0, level);
  const places = pattern.match(/\{\d\}/g)?.length ?? 0;
  const own = values.slice(level, level + places);
  // A record that was never saved has no id. Without an id, the service would delete all records.
  if (method === 'DELETE' && places && !own[0]) throw new Error(`The ${info.name} to delete has no id`);
  return {
    // Clinics' scripts and care protocols declare services of their own, which `ApiPath` doesn't list.
    path: (info.name + parents.map(segment).join('') + fillPath(pattern, own)) as ApiPath,
    options: {
      method,
      body: method === 'GET' ? undefined : values[level + places],
      headers: { 'Content-Type': JSON_TYPE },
      addPrivateKey: isSecured(info, method),
      reply: method === 'DELETE' ? 'text' : 'json',
      timeout: info.timeouts?.[pattern],
    },
  };
}
