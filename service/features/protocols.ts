/*
 * Serves the catalogue of care protocols and changes what a person has installed. The catalogue is
 * the fixed list `all`; a person's own state is read and changed through the functions of
 * `../protocols/installed`. Mind which identifier a route expects: installing, removing and
 * loading files use the protocol's `key`, `protocolInfo` uses the `_id` of the catalogue entry,
 * and the routes for items and notifications pass their id on as that of an installed protocol.
 */
import { createReadStream } from 'node:fs';
import { join } from 'node:path';
import type { FastifyRequest } from 'fastify';
import type { InstalledProtocol } from '../../src/doctors';
import type { Fields } from '../entities/fields';
import { Refusal } from '../http/refusal';
import { siteAddress } from '../http/site-address';
import { protocols as all } from '../protocols';
import {
  addedSince,
  addItems,
  installedProtocols,
  installedWithId,
  installProtocol,
  notify,
  protocolWithKey,
  removeProtocol,
  withMeta,
} from '../protocols/installed';
import type { Feature } from '.';

type Items = NonNullable<InstalledProtocol['clientItems']>;
type OfKey = { Params: { key: string } };
type OfInstalled = { Params: { id: string } };

/** Returns a care protocol as patients see it in the catalogue, with the addresses of its terms and its privacy
 *  policy. */
function listed({ entry }: (typeof all)[number], request: FastifyRequest) {
  // Without a name there is no address, so the link stays undefined. A name `care` for a patient
  // with the language `de` gives a path `/terms/care/de`.
  const address = (name?: string) => name && `${siteAddress(request)}/terms/${name}/${request.patient.language}`;
  // The links come after the spread, because they replace the bare names in the entry.
  return { ...entry, termsLink: address(entry.termsLink), privacyLink: address(entry.privacyLink) };
}

/** Routes for care protocols: the catalogue, the installed ones of a person, and the entries in them. */
export const protocols: Feature = (app) => {
  app.get('/api/v1/allProtocols', (request) => all.map((protocol) => listed(protocol, request)));
  app.get<OfInstalled>('/api/v1/protocolInfo/:id', (request) => {
    const protocol = all.find(({ entry }) => entry._id === request.params.id);
    if (!protocol) throw new Refusal(404, 'There is no such app.');
    return { ...listed(protocol, request), description: protocol.description };
  });

  app.get('/api/v1/installedProtocols', ({ person }) => installedProtocols(person));
  app.post<OfKey & { Body: Fields }>('/api/v1/installProtocol/:key', ({ body, params: { key }, person }) =>
    withMeta(installProtocol(person, key, body)),
  );
  app.post<OfKey>('/api/v1/removeProtocol/:key', ({ params, person }) => {
    removeProtocol(person, params.key);
    return {};
  });

  app.post<OfInstalled & { Body: { items: Items } }>('/api/v1/addProtocolItems/:id', (request) => {
    const { body, params, patient, person } = request;
    addItems(person, params.id, body.items);
    const requests = body.items.filter(({ pushNotification }) => pushNotification);
    // The items are added before the reply, but the notification follows `answerTime` milliseconds
    // later, so the client can't expect it in this reply. If no item asks for one, no timer
    // starts.
    if (requests.length) setTimeout(() => notify(patient, person, params.id, requests), patient.answerTime);
    return {};
  });
  app.get<{ Params: { time: string } }>('/api/v1/protocolServerItems/:time', ({ params, person }) =>
    addedSince(person, params.time),
  );
  app.post<OfInstalled & { Body: { componentId?: string } }>('/api/v1/readProtocolNotifications/:id', (request) => {
    const { body, params, person } = request;
    // A request without `componentId` marks the items that have none either. A protocol without
    // `serverItems` is left as it is.
    for (const item of installedWithId(person, params.id).serverItems ?? [])
      if (item.componentId === body.componentId) item.unread = false;
    return {};
  });

  app.get<{ Params: { key: string; file: string } }>('/protocols/:key/:file', ({ params: { file, key } }, reply) => {
    // Only names listed in `preloads` pass. The check has to stay ahead of `join`, because `key`
    // and `file` come from the address. The listed files must be SVG images, as the type is fixed.
    if (!protocolWithKey(key).meta.preloads?.includes(file)) throw new Refusal(404, 'There is no such file.');
    return reply.type('image/svg+xml').send(createReadStream(join(import.meta.dirname, '../protocols', key, file)));
  });
};
