import { Refusal } from '../http/refusal';
import { demand, kept, record } from '../http/shape';
import type { Entity } from '../world';
import type { Fields } from './fields';
import type { Kind } from './kind';
import type { Operation } from './operation';

/** Returns whether records of this kind have a certain field. `path` is its dotted name, such as "symptoms.name". */
function isKnown(kind: Kind, service: string, path: string): boolean {
  const [first, ...rest] = path.split('.') as [string, ...string[]];
  if (first === '_id') return true;
  if (!Object.hasOwn(kind.fields[service]!, first)) return false;
  const [child] = Object.entries(kind.children ?? {}).find(([, list]) => list === first) ?? [];
  return !child || rest.length === 0 || isKnown(kind, child, rest.join('.'));
}

/** Returns the names of all fields in a filter. */
export const namesIn = (filter: Fields): string[] =>
  Object.entries(filter).flatMap(([name, value]) =>
    name === '$or' || name === '$and' ? (value as Fields[]).flatMap(namesIn) : name,
  );

/** Returns what is wrong with a record before it is stored, or `undefined`. Unknown fields are refused, because the
 *  real service doesn't have them. */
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

/** Refuses unknown fields, because a misspelt name would otherwise look like missing data. */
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
