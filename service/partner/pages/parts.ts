import type { DirectoryDoctor } from '../../../src/doctors';
import { specialtyNames, specialtyOf, titleNames } from '../../demo/property-tags';
import { inLanguage, spoken, text } from '../../demo/texts';
import { escaped } from '../../site/document';
import { type Word, wordsIn } from '../words';

/** Language, time zone and texts of the person who reads a page. */
export interface Reader {
  language: string;
  /** time zone of the reader's browser, if known */
  timeZone?: string;
  say(word: Word): string;
}

export const readerIn = (language: string, timeZone?: string): Reader => ({
  language,
  timeZone,
  say: wordsIn(language),
});

export const nameOf = ({ name, title }: DirectoryDoctor, { language }: Reader): string =>
  `${inLanguage(titleNames[title!] ?? text(''), language)} ${spoken(name, language)}`.trim();

export function specialtyName({ specialty = [] }: DirectoryDoctor, language: string): string {
  const key = specialtyOf(specialty[0]);
  return key ? inLanguage(specialtyNames[key], language) : '';
}

const formatted = (start: string, { language, timeZone }: Reader, options: Intl.DateTimeFormatOptions): string =>
  new Intl.DateTimeFormat(language === 'en' ? 'en-GB' : language, { timeZone, ...options }).format(new Date(start));

export const dayText = (start: string, reader: Reader, length: 'long' | 'short' = 'long'): string =>
  formatted(start, reader, { weekday: length, day: 'numeric', month: length });

/** Formats a time in the reader's time zone. If that isn't known, the text names the time zone in which it is given. */
export const timeText = (start: string, reader: Reader): string =>
  formatted(start, reader, {
    hour: '2-digit',
    minute: '2-digit',
    timeZoneName: reader.timeZone ? undefined : 'short',
  }).replaceAll(' ', '\u00a0');

export const momentText = (start: string, reader: Reader, length?: 'long' | 'short'): string =>
  `${dayText(start, reader, length)}, ${timeText(start, reader)}`;

export const addressOf = ({ doctorId }: DirectoryDoctor): string => `/doctor/${doctorId}`;

/** Draws the picture, name, specialty and city of a doctor. `note` stands below, such as the next free time. */
export function doctorHead(doctor: DirectoryDoctor, reader: Reader, note = ''): string {
  const facts = [specialtyName(doctor, reader.language), spoken(doctor.cityName, reader.language)];
  return `<span class="doctor"><img src="/faces/${doctor.doctorId}" alt="" width="56" height="56">
<span><strong>${escaped(nameOf(doctor, reader))}</strong><span>${escaped(facts.filter(Boolean).join(' · '))}</span>${
    note && `<span class="note">${escaped(note)}</span>`
  }</span></span>`;
}

export const hidden = (fields: Record<string, string>): string =>
  Object.entries(fields)
    .map(([name, value]) => `<input type="hidden" name="${name}" value="${escaped(value)}">`)
    .join('');
