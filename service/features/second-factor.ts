import type { Fields } from '../entities/fields';
import { collection } from '../entities/kinds';
import type { Patient } from '../world';
import type { Feature } from '.';

interface FactorChange {
  type: 'softwareTokenMfa' | 'smsMfa';
  isChecked: boolean;
  shouldRememberDevice?: boolean;
  phone?: { phoneNumber: string };
}

function changeSettings(patient: Patient, change: Fields): void {
  const profiles = collection(patient, 'profile');
  const [profile] = profiles.records;
  if (profile) profiles.update(profile, { mfaSettings: { ...(profile.mfaSettings as Fields), ...change } });
}

/** The identity service checks the second factor. These routes only store what the settings screen shows. */
export const secondFactor: Feature = (app) => {
  app.post<{ Body: FactorChange }>('/api/v1/updateMfaStatus', ({ patient, body }) => {
    const { type, isChecked, shouldRememberDevice, phone } = body;
    changeSettings(patient, {
      [type]: isChecked,
      ...(phone && { phoneNumber: phone.phoneNumber }),
      ...(shouldRememberDevice && { hasRememberedDevices: true }),
    });
    return {};
  });
  app.post<{ Body: { devices: boolean } }>('/api/v1/updateDevices', ({ patient, body }) => {
    changeSettings(patient, { hasRememberedDevices: body.devices });
    return {};
  });
  // The real identity service asks for the texts of its mails at this address. The answer is empty here, because the
  // simulated identity service, which is used during development, sends no mails.
  app.get('/api/v1/getAmazonCustomMessages', () => ({}));
};
