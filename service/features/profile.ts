import type { Fields } from '../entities/fields';
import { collection } from '../entities/kinds';
import { requireKey } from '../http/visitor';
import type { Entity, Patient } from '../world';
import type { Feature } from '.';

/** What the booking platform sends before its patients choose. */
const partnerSettings = { email_confirm: true, email_remind: true, sms_remind: false, email_review: false };

const ownProfile = (patient: Patient): Entity => collection(patient, 'profile').records[0]!;

/** Settings of the account holder, whoever of the family is active. */
export const profile: Feature = (app) => {
  app.get('/api/v1/parentProfile', ({ patient }) => ({ profile: ownProfile(patient) }));

  app.post<{ Body: Fields }>('/api/v1/updateParentProfile', (request) => {
    requireKey(request);
    const { body, patient } = request;
    const { dateUpdated } = collection(patient, 'profile').update(ownProfile(patient), body);
    return { dateUpdated };
  });

  app.post('/api/v1/updateOrdavioNotifications', ({ patient }) => {
    const record = ownProfile(patient);
    const ordavioNotifications = { ...partnerSettings, ...(record.ordavioNotifications as object), synced: true };
    return collection(patient, 'profile').update(record, { ordavioNotifications });
  });
};
