/*
 * Checks that `NameLookUp` answers from its cache only while both the catalogue version and the
 * language stay the same. The faked request returns the language and version in force when it ran,
 * so each result shows which request produced it.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { type OwnedKey, ownedKeys } from '../../shell/storage/keys';
import { StoredValue } from '../../shell/storage/stored-value';
import { NameLookUp } from './name-look-up';

const { _language } = texts;
// `find` below overwrites the language in the shared `texts` object.
afterEach(() => void Object.assign(texts, { _language }));

test('names are looked up once for each language and state of the catalogue', async () => {
  let version = '1';
  const getJSON = vi.fn(async () => [{ name: `${texts._language} ${version}` }]);
  const storage = new FakeStorage();
  const services = fakeServices({
    requests: { getJSON } as never,
    storageService: { own: ({ format, name }, part = '') => new StoredValue(storage, name + part, format) },
  });
  const lookUp = new NameLookUp<{ name: string }>(services, {
    path: 'conditions',
    listKey: ownedKeys.conditionList,
    foundKey: ownedKeys.condition as OwnedKey<{ name: string }[]>,
    version: () => version,
  });
  const find = async (language: string) => {
    texts._language = language;
    return (await lookUp.find('Diabetes'))[0]!.name;
  };
  expect([await find('en'), await find('en'), await find('de')]).toEqual(['en 1', 'en 1', 'de 1']);
  version = '2';
  // Four requests for five look-ups: only the repeated "en" came from the cache. Each change of
  // language or version clears the stored results.
  expect([await find('de'), await find('en'), getJSON.mock.calls.length]).toEqual(['de 2', 'en 2', 4]);
});
