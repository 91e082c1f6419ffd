import type { DirectoryDoctor } from '../../../src/doctors';
import { specialtyNames, specialtyOf, titleNames } from '../../demo/property-tags';
import { inLanguage, spoken, text } from '../../demo/texts';
import { escaped } from '../../site/document';
import { type Word, wordsIn } from '../words';

/** Who reads a page, and in which words. */
export interface Reader {
  language: string;
  say(word: Word): string;
}

export const readerIn = (language: string): Reader => ({ language, say: wordsIn(language) });

export const nameOf = ({ name, title }: DirectoryDoctor, { language }: Reader): string =>
  `${inLanguage(titleNames[title!] ?? text(''), language)} ${spoken(name, language)}`.trim();

export function specialtyName({ specialty = [] }: DirectoryDoctor, language: string): string {
  const key = specialtyOf(specialty[0]);
  return key ? inLanguage(specialtyNames[key], language) : '';
}

export const dayText = (date: Date, language: string): string =>
  date.toLocaleDateString(language === 'en' ? 'en-GB' : language, { weekday: 'long', day: 'numeric', month: 'long' });

export const timeText = (date: Date, language: string, timeZoneName?: 'short'): string =>
  date.toLocaleTimeString(language === 'en' ? 'en-GB' : language, { hour: '2-digit', minute: '2-digit', timeZoneName });

/** By the clinic's clock. Its zone is named, since the patient may be in another one. */
export const momentText = (start: string, language: string): string =>
  `${dayText(new Date(start), language)}, ${timeText(new Date(start), language, 'short').replaceAll(' ', '\u00a0')}`;

export const addressOf = ({ doctorId }: DirectoryDoctor): string => `/doctor/${doctorId}`;

/** A doctor at a glance. `note` stands below, such as the next free time. */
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
