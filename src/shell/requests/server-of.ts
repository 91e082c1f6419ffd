import type { ShellServices } from '../services';
import { personShown } from '../storage/person-shown';
import { createRestServices } from './create-rest-services';
import type { Requests } from './requests';
import type { RestServices } from './rest-service';

/** One for each person: changes of a record keep their order. */
const servers = new WeakMap<Requests, Map<string, RestServices>>();

/** The entity services for one person of the family, whoever is shown by the time that a request leaves. */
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

/** Whoever asks for `services.server` gets that of the person shown at this moment, and keeps it: taken after a wait it may be
 *  somebody else's. */
export const serveWhoIsShown = (services: ShellServices): void => {
  Object.defineProperty(services, 'server', { get: () => serverOf(personShown(services), services) });
};
