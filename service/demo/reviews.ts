import { daysAgo, inLanguage, text } from './texts';

/** Returns a review without a text, because most patients only give stars. */
const content = (days: number, age: number, sex: number) => ({ rating: 5, days, age, sex, text: text('', '', '') });

// The average of these ratings is about as high as the doctors' scores.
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

/** Returns the reviews in one language, the newest first. They are the same for every doctor. */
export const reviewsIn = (language: string) =>
  reviews.map(({ rating, days, age, sex, text: words }) => ({
    rating,
    date: daysAgo(days),
    text: inLanguage(words, language),
    ...(age && { patientData: { age, sex } }),
  }));
