import type { ShellServices } from '../services';
import { personShown } from '../storage/person-shown';
import { createRestServices } from './create-rest-services';
import type { Requests } from './requests';
import type { RestServices } from './rest-service';

/** Entity services that were already created, by the person's id. They are kept and used again, because two sets of
 *  services for the same person could send that person's changes in the wrong order. */
const servers = new WeakMap<Requests, Map<string, RestServices>>();

/** Returns the entity services for one family member. Their requests are about that person, even if another one is
 *  shown when they are sent. */
export function serverOf(person: string, { requests }: Pick<ShellServices, 'requests'>): RestServices {
  const people = servers.get(requests) ?? new Map<string, RestServices>();
  servers.set(requests, people);
  const ofPerson = {
    apiUrl: requests.apiUrl.bind(requests),
    ajax: <Reply>(...[url, options]: Parameters<Requests['ajax']>) => requests.ajax<Reply>(url, { ...options, person }),
  };
  const server = people.get(person) ?? { ...createRestServices({ requests: ofPerson }), person };
  people.set(person, server);
  return server;
}

/** Defines `services.server` for the person shown. Read it before an `await`, because the patient may choose another
 *  person during the wait. */
export const serveWhoIsShown = (services: ShellServices): void => {
  Object.defineProperty(services, 'server', { get: () => serverOf(personShown(services), services) });
};
