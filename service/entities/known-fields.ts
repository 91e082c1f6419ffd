import { Refusal } from '../http/refusal';
import { demand, kept, record } from '../http/shape';
import type { Entity } from '../world';
import type { Fields } from './fields';
import type { Kind } from './kind';
import type { Operation } from './operation';

/** Whether the records of a service have what a dotted name means. */
function isKnown(kind: Kind, service: string, path: string): boolean {
  const [first, ...rest] = path.split('.') as [string, ...string[]];
  if (first === '_id') return true;
  if (!Object.hasOwn(kind.fields[service]!, first)) return false;
  const [child] = Object.entries(kind.children ?? {}).find(([, list]) => list === first) ?? [];
  return !child || rest.length === 0 || isKnown(kind, child, rest.join('.'));
}

/** all that a search asks for */
export const namesIn = (filter: Fields): string[] =>
  Object.entries(filter).flatMap(([name, value]) =>
    name === '$or' || name === '$and' ? (value as Fields[]).flatMap(namesIn) : name,
  );

/** What is wrong with a stored record. One that the service itself has put into it would work here and nowhere else. */
export function problemOf(
  kind: Kind,
  service: string,
  { _id, dateCreated: _created, dateUpdated: _updated, ...stored }: Entity,
): string | undefined {
  const fields = kind.fields[service]!;
  return Object.entries(stored)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => {
      if (!Object.hasOwn(fields, name)) return `${service} has no field "${name}".`;
      return fields[name] === kept ? undefined : fields[name]!(value, `${service}.${name}`);
    })
    .find(Boolean);
}

/** Refuses fields that a kind's records don't have: a misspelt one would look like missing data. Lists come with all
 *  fields when the request doesn't choose. */
export function keepToFields(kind: Kind, service: string, operation: Operation, body: Fields): void {
  const fields = kind.fields[service]!;
  if (operation.verb === 'add') demand(record(fields, kind.needed?.[service]), body, service);
  if (operation.verb === 'updateOne') demand(record(fields), body, service);
  if (!('options' in operation)) return;
  const { options } = operation;
  options.select ??= Object.keys(fields).join(' ');
  const names = [
    ...('filter' in operation ? namesIn(operation.filter) : []),
    ...options.select.split(' '),
    ...(options.sort ? [options.sort.field] : []),
  ];
  const unknown = names.find((name) => !isKnown(kind, service, name));
  if (unknown !== undefined) throw new Refusal(400, `${service} has no field "${unknown}".`);
}
