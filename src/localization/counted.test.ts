/*
 * Checks that a number picks the plural form of its noun by language: in Polish, 2 and 22 share a
 * form that 5 doesn't have.
 */
import { expect, test } from 'vitest';
import { counted } from './counted';
import { texts } from './texts';
import { homeTable } from './texts/tables';

test.each([
  ['en', '1 review, 2 reviews, 5 reviews, 22 reviews'],
  ['bg', '1 отзив, 2 отзива, 5 отзива, 22 отзива'],
  ['pl', '1 opinia, 2 opinie, 5 opinii, 22 opinie'],
])('a word follows its number: %s', (language, expected) => {
  Object.assign(texts, homeTable(language));
  expect([1, 2, 5, 22].map((count) => counted(count, texts.fewReviews, texts.reviewsLabel)).join(', ')).toBe(expected);
});
