import type { ListOptions } from '../../src/shell/requests/rest-service';
import type { PathValue } from '../http/path-values';
import type { Fields } from './fields';

/** Operation that a request asks for, on a collection of records. */
export type Operation =
  | { verb: 'add' }
  | { verb: 'getOne' | 'getById' | 'updateOne' | 'deleteOne'; id: string }
  | { verb: 'getAll'; options: ListOptions }
  | { verb: 'getWhere'; filter: Fields; options: ListOptions };

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

function readGet([kind, first, second, ...rest]: PathValue[]): Operation | undefined {
  if (rest.length > 0) return;
  if (kind === 'one' && typeof first === 'string') return { verb: 'getOne', id: first };
  if (kind === 'all' && second === undefined && (first === undefined || isRecord(first)))
    return { verb: 'getAll', options: first ?? {} };
  if (kind === 'where' && isRecord(first) && (second === undefined || isRecord(second)))
    return { verb: 'getWhere', filter: first, options: second ?? {} };
  // Only images are read without "one" in the path: "image/17".
  if (typeof kind === 'string' && first === undefined) return { verb: 'getById', id: kind };
}

/** Parses the part of a path that follows the collection's name. Returns `undefined` if it is no valid operation. */
export function readOperation(method: string, values: PathValue[]): Operation | undefined {
  if (method === 'GET') return readGet(values);
  const [id, ...rest] = values;
  if (rest.length > 0) return;
  if (id === undefined) return method === 'POST' ? { verb: 'add' } : undefined;
  if (typeof id !== 'string') return;
  if (method === 'PUT') return { verb: 'updateOne', id };
  if (method === 'DELETE') return { verb: 'deleteOne', id };
}
