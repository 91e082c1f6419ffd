import type { FastifyRequest } from 'fastify';
import { Collection } from '../entities/collection';
import type { Fields } from '../entities/fields';
import { isMatching } from '../entities/filter';
import type { Kind } from '../entities/kind';
import { kinds } from '../entities/kinds';
import { keepToFields } from '../entities/known-fields';
import { keepToOperations } from '../entities/known-operations';
import { applyOptions } from '../entities/list-options';
import { type Operation, readOperation } from '../entities/operation';
import { type PathValue, pathValues } from '../http/path-values';
import { Refusal } from '../http/refusal';
import { requireKey } from '../http/visitor';
import type { Entity } from '../world';
import type { Feature } from '.';

const METHODS = ['GET', 'POST', 'PUT', 'DELETE'];

function found(collection: Collection, id: string): Entity {
  const record = collection.find(id);
  if (!record) throw new Refusal(404, 'This record does not exist.');
  return record;
}

/** Puts the time of a deletion in quotes, so that the reply is valid JSON. */
const time = (text: string) => JSON.stringify(text);

function answer(collection: Collection, operation: Operation, body: Fields): unknown {
  switch (operation.verb) {
    case 'getAll':
      return applyOptions(collection.shown, operation.options);
    case 'getWhere':
      return applyOptions(
        collection.shown.filter((record) => isMatching(record, operation.filter)),
        operation.options,
      );
    case 'getOne':
    case 'getById':
      return found(collection, operation.id);
    case 'add':
      return collection.add(body);
    case 'updateOne':
      return collection.update(found(collection, operation.id), body);
    case 'deleteOne': {
      const record = found(collection, operation.id);
      return collection.refuseDeletion(record) ?? time(collection.remove(record));
    }
  }
}

/** Returns the collection that a request names. If `service` is the name of the kind, these are all the person's
 *  records of that kind. Otherwise, they are the records inside one record, such as the notes of a condition. */
function open(kind: Kind, service: string, request: FastifyRequest, values: PathValue[]): Collection {
  const person = kind.isOfAccount ? request.patient : request.person;
  const collection = new Collection(kind, person);
  if (service === kind.name) return collection;
  // The request is for child records, such as the symptoms of an illness. The first of the `values` is the id of the
  // parent record. This id is removed from `values`, so that only the values for the child record are left.
  return new Collection(kind, person, { record: found(collection, String(values.shift())), service });
}

export const entities: Feature = (app) => {
  for (const kind of kinds)
    for (const service of [kind.name, ...Object.keys(kind.children ?? {})]) {
      const handler = async (request: FastifyRequest) => {
        if (kind.isSecured) requireKey(request);
        const [, , , ...values] = pathValues(request.raw.url!);
        const collection = open(kind, service, request, values);
        const operation = readOperation(request.method, values);
        if (!operation) throw new Refusal(404, 'There is no such operation.');
        const body = (request.body ?? {}) as Fields;
        keepToFields(kind, service, operation, body);
        keepToOperations(service, operation);
        if (operation.verb === 'getWhere') kind.searched?.(request.patient, operation.filter);
        return answer(collection, operation, body);
      };
      for (const url of [`/api/v1/${service}`, `/api/v1/${service}/*`]) app.route({ method: METHODS, url, handler });
    }
};
