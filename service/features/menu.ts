import { inLanguage, text } from '../demo/texts';
import type { Entity, Patient } from '../world';
import type { Feature } from '.';

const labels = {
  hello: text('Hello', 'Hallo', 'Здравейте'),
  logout: text('Sign out', 'Abmelden', 'Изход'),
  messagesTitle: text('Messages', 'Nachrichten', 'Съобщения'),
  conditions: text('Conditions', 'Erkrankungen', 'Заболявания'),
  account: text('Account', 'Konto', 'Акаунт'),
};

const unreadMessages = (patient: Patient): number =>
  patient.records('share').reduce((sum, { associatedDoctor }: Entity) => {
    const { unreadMessages = 0 } = (associatedDoctor ?? {}) as { unreadMessages?: number };
    return sum + unreadMessages;
  }, 0);

/** Data of the header menu, which the site's and the partner's own pages show. */
export const menu: Feature = (app) => {
  for (const path of ['/api/v1/specific-menu-data', '/vemora/menu'])
    app.get(path, ({ patient, host }) => {
      const profile = patient.records('profile')[0];
      return {
        componentsBuildData: {
          headerMenuItems: [{ menuItemType: 'dropdown' }],
          tabStripItems: [
            { menuItemType: 'greeting' },
            { textKey: 'messagesTitle', icon: 'messages', specialType: 'messages', vemoraSection: 'messages' },
            { textKey: 'conditions', icon: 'condition', specialType: 'conditions', vemoraSection: 'condition' },
            { textKey: 'account', icon: 'profile', vemoraSection: 'profile' },
          ],
          profileDropdownItems: [
            { textKey: 'messagesTitle', icon: 'messages', specialType: 'messages', vemoraSection: 'messages' },
            { menuItemType: 'divider' },
            { menuItemType: 'dropdownLogout' },
          ],
        },
        locals: Object.fromEntries(
          Object.entries(labels).map(([key, label]) => [key, inLanguage(label, patient.language)]),
        ),
        firstName: profile?.firstName ?? '',
        lastName: profile?.lastName ?? '',
        vemoraUrl: `http://${host}`,
        dosespotVisible: false,
        specific: { unreadMessagesCount: unreadMessages(patient) },
      };
    });
};
