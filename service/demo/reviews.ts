import { daysAgo, inLanguage, text } from './texts';

/** Most leave only stars. */
const content = (days: number, age: number, sex: number) => ({ rating: 5, days, age, sex, text: text('', '', '') });

// Together they are as good as the doctors' own scores.
export const reviews = [
  {
    rating: 5,
    days: 3,
    age: 61,
    sex: 2,
    text: text(
      'Answered within the hour and explained everything calmly.',
      'Hat innerhalb einer Stunde geantwortet und alles in Ruhe erklärt.',
      'Отговори до час и обясни всичко спокойно.',
    ),
  },
  content(12, 44, 1),
  content(17, 67, 2),
  content(21, 29, 2),
  {
    rating: 4,
    days: 30,
    text: text(
      'Very helpful, I only had to wait a little.',
      'Sehr hilfreich, ich musste nur etwas warten.',
      'Много полезна консултация, само малко почаках.',
    ),
  },
  content(38, 73, 2),
  content(46, 58, 1),
  content(53, 41, 1),
  content(64, 66, 2),
  {
    rating: 3,
    days: 75,
    age: 35,
    sex: 1,
    text: text(
      'I had hoped for more than the advice to come in.',
      'Ich hatte mehr erwartet als den Rat, in die Praxis zu kommen.',
      'Очаквах повече от съвет да дойда на място.',
    ),
  },
];

/** What patients wrote of a doctor, newest first. */
export const reviewsIn = (language: string) =>
  reviews.map(({ rating, days, age, sex, text: words }) => ({
    rating,
    date: daysAgo(days),
    text: inLanguage(words, language),
    ...(age && { patientData: { age, sex } }),
  }));
