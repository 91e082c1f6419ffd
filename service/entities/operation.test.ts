/*
 * Turns short request lines into operations and compares them with what is expected. The path is
 * first split into values by `pathValues`; the collection's name is then dropped, because
 * `readOperation` expects only what follows it.
 */
import { describe, expect, test } from 'vitest';
import { pathValues } from '../http/path-values';
import { readOperation } from './operation';

/**
 * Splits at the first space only, so that later spaces stay in the path: "PUT condition/17" gives
 * the method "PUT" and the values after "condition", here just "17".
 */
const read = (request: string) => {
  const [method, path] = request.split(/ (.*)/, 2) as [string, string];
  return readOperation(method, pathValues(path).slice(1));
};

/** Returns a value as JSON for a path. Each "/" in it stays unencoded. */
const sent = (value: unknown) => encodeURI(JSON.stringify(value)).replace(/[?#]/g, encodeURIComponent);

/**
 * Has characters with a meaning in paths or in JSON. The slash matters most, because a parser that
 * cuts at each "/" would tear this filter apart.
 */
const awkward = { name: 'a/b? "c" #1 100% \\ ü' };
const options = { sort: { field: 'name', order: 1 }, select: 'name notes.text' };

// Cases that expect `undefined` lack an id, have a further part after it, or contain JSON that is
// cut off.
describe('what a path means', () => {
  test.each([
    ['POST condition', { verb: 'add' }],
    ['GET condition/one/17', { verb: 'getOne', id: '17' }],
    ['GET image/17', { verb: 'getById', id: '17' }],
    ['GET condition/all', { verb: 'getAll', options: {} }],
    ['GET condition/all?shareId=3', { verb: 'getAll', options: {} }],
    [`GET condition/all/${sent(options)}`, { verb: 'getAll', options }],
    ['GET condition/where/{"isActive":true}', { verb: 'getWhere', filter: { isActive: true }, options: {} }],
    [`GET condition/where/${sent(awkward)}`, { verb: 'getWhere', filter: awkward, options: {} }],
    [
      `GET condition/where/${encodeURIComponent(JSON.stringify(awkward))}/${sent(options)}`,
      { verb: 'getWhere', filter: awkward, options },
    ],
    [
      'GET condition/where/{"a":"//"}/{"select":"a/b"}',
      { verb: 'getWhere', filter: { a: '//' }, options: { select: 'a/b' } },
    ],
    ['PUT condition/17', { verb: 'updateOne', id: '17' }],
    ['DELETE condition/17', { verb: 'deleteOne', id: '17' }],
    ['DELETE condition', undefined],
    ['PUT condition', undefined],
    ['PUT condition/17/18', undefined],
    ['GET condition/where/{"half":', undefined],
  ])('%s', (request, operation) => expect(read(request)).toEqual(operation));
});
