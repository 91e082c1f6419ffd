/*
 * Checks the display texts of single profile fields, one row per case. Each row names a formatter,
 * gives it a profile and states the exact result, including units and the two texts for absent
 * data.
 */
import { beforeEach, expect, test } from 'vitest';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import type { PatientProfile } from '../model/patient-profile';
import { displayFormatters } from './display-formatters';

// The expected texts are English, so the shared `texts` object is filled from the English table
// before each test.
beforeEach(() => Object.assign(texts, homeTable('en'), { _language: 'en' }));

// Heights are total inches: 70 is 5 × 12 + 10, while 11 has no feet and 12 no inches left, so that
// part is dropped.
test.each<[keyof ReturnType<typeof displayFormatters>, PatientProfile | null, unknown]>([
  ['getWeightFormated', { weight: 150 }, '150 lb'],
  ['getWeightFormated', { weight: 150, weightUnit: 1 }, '68.04 kg'],
  ['getWeightFormated', {}, 'Not set'],
  ['getWeightFormated', null, 'Not shared'],
  ['getHeightFormated', { height: 70 }, `5' 10"`],
  ['getHeightFormated', { height: 11 }, '11"'],
  ['getHeightFormated', { height: 12 }, "1'"],
  ['getHeightFormated', { height: 70, heightUnit: 1 }, '178 cm'],
  ['getPatientPhoneFormatted', { patientPhone: { code: '359', phoneNumber: '88123' } }, '+359 88123'],
  ['getPatientPhoneFormatted', { patientPhone: { code: '359', phoneNumber: '' } }, 'Not set'],
  ['getBirthDateFormatted', { birthDate: { year: 1960, month: 5, day: 2 } }, '2 May 1960'],
  ['isBirthYearVisible', { birthYear: 1960, birthDate: { year: 1960, month: 5, day: 2 } }, false],
])('%s of %j is %j', (name, profile, expected) => {
  expect(displayFormatters({ profile, getInitials: '' })[name]()).toBe(expected);
});
