/*
 * Checks that the language tables fit the English one and the list of published keys. Nested
 * tables are first flattened into pairs of path and text, so that lists, nested tables and plain
 * texts can be compared alike. One group of tests then runs for each language named in
 * leftToEnglish, and the rest look at duplicate keys, the merging of tables and the sign-in page.
 * Most checks collect the offending keys and compare them with an expected list, so a failure
 * names the keys to look at.
 */
import { gzipSync } from 'node:zlib';
import { describe, expect, test } from 'vitest';
import { leftToEnglish, publishedKeys } from './published-keys';
import { homeTable, ownTable, signInTable } from './tables';

/** Returns each text of a table with its path, such as "doctorStatus.waiting". */
function textsByPath(value: unknown, path = ''): [string, string][] {
  // Ends the recursion: a string becomes a single pair, with the path gathered on the way down.
  if (typeof value === 'string') return [[path, value]];
  // Object.entries also walks arrays, with the index as key, so the second item of a list gets a
  // path ending in ".1". The test on path keeps a leading dot off the top-level keys:
  // declinedTransactions and then 540 give "declinedTransactions.540". An empty list or table adds
  // no pair, and neither does a number or a boolean; null would throw.
  return Object.entries(value as object).flatMap(([key, inner]) => textsByPath(inner, path ? `${path}.${key}` : key));
}

/**
 * Alternatives are tried from left to right, so the longer product name has to stand before the
 * shorter one that it begins with. The first alternative takes single and double braces alike,
 * such as {count} or {####}. A whole tag counts as one part, so a changed href shows up as a
 * difference. Without the m flag, ^ and $ mean the ends of the whole text, so only a space at its
 * very start or end counts, not one beside a line break.
 */
const FIXED = /\{+[^}]*\}+|%@|<[^>]+>|[a-z@.]+\.example|Vemora MD|Vemora|Telvarion|Ordavio|\n|^ | $/g;

/** Returns the parts of a text that a translation must keep, such as placeholders. */
function fixedParts(key: string, text: string): string[] {
  // Texts with these keys contain the labels of two buttons, separated by a comma.
  const comma = /[bB]uttons(YesNo|Label)?$/.test(key) ? text.split(',').slice(1).fill(',') : [];
  // match returns null when nothing is found, hence the empty list. Sorting lets a translation
  // change the word order: "Bezahlt am {1}, {0}" gives the same parts as a text with {0} first.
  // The word "empty" marks a text without characters; otherwise an empty translation of a plain
  // word would have the same parts, none, as the English text.
  return [...(text.match(FIXED) ?? []), ...comma, ...(text ? [] : ['empty'])].sort();
}

/** In the Polish texts, the product has another name. */
const inEdition = (language: string, text: string) =>
  language === 'pl' ? text.replace(/Vemora( MD)?/g, 'Telvarion') : text;

/** Keys of texts that differ from the English ones in their placeholders, names or other fixed parts. */
const DIFFERENT: Record<string, string[]> = {
  bg: ['onForWeekdays', 'termsAndConditionsHeader3'],
  de: ['termsAndConditionsHeader3'],
  pl: ['mfaKeyLi2'],
};

/**
 * Maps each English path to its text, such as "transactionErrors.expired_card". It is built once
 * and only read by the tests of all languages.
 */
const english = Object.fromEntries(textsByPath(ownTable('en')));

// The languages come from the keys of leftToEnglish, so a new language gets these checks only once
// it has an entry there, even if its list is empty.
describe.each(Object.keys(leftToEnglish))('%s', (language) => {
  // This line and the next run while the tests are being collected, before any of them starts. An
  // error here therefore shows up as a failure of the whole file rather than of one test.
  const table = ownTable(language);
  const texts = Object.fromEntries(textsByPath(table));

  // Works in both directions. A key that is neither translated nor listed in leftToEnglish fails,
  // and so does a key that is translated but still listed there, so translating a text means
  // taking its key off the list.
  test('has every key but those it leaves to English', () => {
    const expected = Object.keys(homeTable('en')).filter((key) => !leftToEnglish[language]?.includes(key));
    // Both sides are sorted because the order of keys in a table does not matter here; on the
    // sign-in page it does.
    expect(Object.keys(table).sort()).toEqual(expected.sort());
  });

  // The test above sees only top-level keys; this one goes down to every single text. As list
  // items have their index in the path, a list that is one item shorter or longer than the English
  // one fails too.
  test('has whole lists and nested tables', () => {
    // The part before the first dot is the top-level key. Paths under a key that the language
    // leaves out are dropped, since the test above already deals with those. If a table has
    // transactionErrors, all of the English paths below it are expected.
    const expected = Object.keys(english).filter((path) => path.split('.')[0]! in table);
    // `requestLanguage.pl` exists only in the Polish table.
    if (language === 'pl') expected.push('requestLanguage.pl');
    expect(Object.keys(texts).sort()).toEqual(expected.sort());
  });

  // Guards what code or layout relies on inside a text: slots, tags, product names, line breaks
  // and outer spaces. A translation that turns {count} into {liczba} fails here, though its type
  // is still a string.
  test('keeps the fixed parts of every text', () => {
    const differing = Object.keys(texts).filter((path) => {
      // The English text is first given the product name of the language, so that a Polish text is
      // measured against the Polish name. The replacement heeds case, so link markers written in
      // small letters stay untouched on both sides.
      const [own, expected] = [texts[path]!, inEdition(language, english[path] ?? '')];
      // A path without an English text, such as requestLanguage.pl, has nothing to be compared
      // with and is skipped. The joined strings are compared because two arrays are never equal by
      // !==, even with the same items.
      return path in english && fixedParts(path, own).join() !== fixedParts(path, expected).join();
    });
    // The exceptions must match exactly, so an entry in DIFFERENT whose text no longer differs
    // fails as well and has to be removed. Only the left side is sorted here: a list in DIFFERENT
    // with several entries has to be written in sorted order, and a nested text is named by its
    // full path.
    expect(differing.sort()).toEqual(DIFFERENT[language] ?? []);
  });

  // Measures the merged home table rather than the language's own one, so English texts standing
  // in for missing ones count too. The size is taken after gzip, in bytes, and has to stay below
  // 60 × 1024 = 61,440.
  test('arrives quickly: a page loads at most 60 KB of it', () => {
    expect(gzipSync(JSON.stringify(homeTable(language))).length).toBeLessThan(60 * 1024);
  });
});

// Only top-level keys have to be unique within a language. Inner keys may repeat, as active does
// in both subscriptionStatus and subscriptionState of the German payment texts.
test('a text stands in one subject only, so that every language says the same', () => {
  // The pattern matches files exactly one folder down, so subject folders are found without being
  // listed and this test itself is left out. With eager and import set, each value is the default
  // export, the table itself, and not a function that loads it.
  const tables = import.meta.glob<object>('./*/*.ts', { eager: true, import: 'default' });
  // Splitting "./mails/pl.ts" at the slashes gives ".", "mails" and "pl.ts", so index 2 is the
  // language file. The place "pl.ts verify" leaves the subject out on purpose: the same key in
  // another subject's pl.ts yields the same string, while the one in de.ts does not.
  const places = Object.entries(tables).flatMap(([path, table]) =>
    Object.keys(table).map((key) => `${path.split('/')[2]} ${key}`),
  );
  // indexOf finds the first occurrence, so a place is reported from its second occurrence on. A
  // key that stands in three subjects appears twice in the failure.
  expect(places.filter((place, index) => places.indexOf(place) < index)).toEqual([]);
});

// Looks in one direction only: new keys may be added freely, but renaming or removing a published
// one fails.
test('no published key is lost', () => {
  const table = homeTable('en');
  expect(publishedKeys.filter((key) => !(key in table))).toEqual([]);
});

// Tables are merged at the top level only. Were they merged deeper, keys from the English nested
// table could slip into a translated one.
test('a nested table of a language replaces the English one whole', () => {
  // The order counts too, as toEqual compares the key lists item by item.
  expect(Object.keys(homeTable('pl').requestLanguage)).toEqual(['en', 'bg', 'de', 'pl']);
  // The other half of the merge: a top-level key without a Polish text falls back to the English
  // one.
  expect(homeTable('pl').leave).toBe('Leave');
});

describe('the sign-in page', () => {
  // Takes keys in the order in which they were put into the table. The number has to equal the
  // count of published keys that start with "client", or the comparison below fails; when such a
  // key is added, both change together.
  const clientKeys = (language: string) => Object.keys(signInTable(language)).slice(0, 88);
  const published = publishedKeys.filter((key) => key.startsWith('client'));

  // Nothing is sorted here, so moving a key within the table is enough to fail. Further texts of
  // the sign-in page may follow after the published ones.
  test.each(['en', 'bg'])('has the published texts first, in their order: %s', (language) => {
    expect(clientKeys(language)).toEqual(published);
  });

  // Unlike the home table, the German sign-in table is expected to leave out what it lacks instead
  // of filling in English.
  test('shows no English text in a German form', () => {
    const table = signInTable('de');
    const lacking = leftToEnglish.de!.filter((key) => key.startsWith('client'));
    // Neither list is sorted, so leftToEnglish.de has to name its client keys in their published
    // order. A client key in that list which is not a published one fails as well.
    expect(published.filter((key) => !(key in table))).toEqual(lacking);
  });

  // Compares the source code of the screens with the English table, so a text that is used but was
  // never added, or was renamed in one place only, is found without opening the screen.
  test('has every text that its screens and dialogs read', () => {
    // The raw query yields each file as a string of source text instead of running it. The last
    // pattern takes test and benchmark files out again, so that keys used only there are not
    // demanded.
    const sources = import.meta.glob<string>(
      ['../../signin/**/*.{ts,vue}', '../../shell/{dialogs,parts,requests}/**/*.{ts,vue}', '!**/*.{test,bench}.*'],
      { eager: true, query: '?raw', import: 'default' },
    );
    // Finds keys written out after a dot: texts.verify gives "verify", and for a nested text only
    // the first key is taken. A key looked up in brackets, as in texts[name], is not seen by this
    // pattern. The destructuring drops the full match and keeps the captured group, which is there
    // in every match.
    const read = [
      ...Object.values(sources)
        .join()
        .matchAll(/\btexts\.(\w+)/g),
    ].map(([, key]) => key!);
    const table = signInTable('en');
    // A key that is read in several places and missing from the table is listed once for each of
    // them.
    expect(read.filter((key) => !(key in table))).toEqual([]);
  });
});
