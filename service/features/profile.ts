import type { PatientProfile } from '../../src/profile';
import { inLanguage, type Text, text } from '../demo/texts';
import type { Fields } from '../entities/fields';
import { collection } from '../entities/kinds';
import { listFamily } from '../family/members';
import { requireKey } from '../http/visitor';
import type { Entity, Patient } from '../world';
import type { Feature } from '.';

/** Notification settings at the booking partner until the patient changes them. */
const partnerSettings = { email_confirm: true, email_remind: true, sms_remind: false, email_review: false };

const ownProfile = (patient: Patient): Entity => collection(patient, 'profile').records[0]!;

const FUTURE_BIRTH = text(
  'The date of birth lies in the future.',
  'Das Geburtsdatum liegt in der Zukunft.',
  'Датата на раждане е в бъдещето.',
);
const HEAVY = text(
  'Please check the weight: it is higher than any known.',
  'Bitte prüfen Sie das Gewicht: Es ist höher als jedes bekannte.',
  'Моля, проверете теглото: по-високо е от всяко познато.',
);

/** Highest weight that is accepted, in pounds. */
const HEAVIEST = 1500;

export const birthProblem = ({ birthDate }: Pick<PatientProfile, 'birthDate'>): Text | undefined =>
  birthDate && new Date(birthDate.year, birthDate.month - 1, birthDate.day).getTime() > Date.now()
    ? FUTURE_BIRTH
    : undefined;

const problemOf = (profile: PatientProfile): Text | undefined =>
  birthProblem(profile) ?? (profile.weight && profile.weight > HEAVIEST ? HEAVY : undefined);

/** Routes for the account holder's profile. `validateProfileFields` also checks the profiles of family members. */
export const profile: Feature = (app) => {
  app.get('/api/v1/parentProfile', ({ patient }) => ({ profile: ownProfile(patient) }));

  app.post<{ Body: Fields }>('/api/v1/updateParentProfile', (request) => {
    requireKey(request);
    const { body, patient } = request;
    const { dateUpdated } = collection(patient, 'profile').update(ownProfile(patient), body);
    return { dateUpdated };
  });

  app.post<{ Body: { profile: PatientProfile } }>('/api/v1/validateProfileFields', ({ body, patient }) => {
    const problem = problemOf(body.profile);
    return problem ? { hasError: true, message: inLanguage(problem, patient.language) } : { hasError: false };
  });

  // The application sends this request after it has changed a family member's own profile, so that the lists of the
  // family are updated as well.
  app.post('/api/v1/syncFamilyMembers', ({ patient }) => {
    listFamily(patient);
    return { profile: { familyMembers: ownProfile(patient).familyMembers } };
  });

  app.post('/api/v1/updateOrdavioNotifications', ({ patient }) => {
    const record = ownProfile(patient);
    const ordavioNotifications = { ...partnerSettings, ...(record.ordavioNotifications as object), synced: true };
    return collection(patient, 'profile').update(record, { ordavioNotifications });
  });
};
