import { readFile } from 'node:fs/promises';

interface PartnerPage {
  /** by which the menu knows the page */
  name: string;
  title: string;
  introduction: string;
  /** what stands left and right in each row */
  rows: [string, string][];
  /** open to everybody, not only to patients who are signed in */
  isPublic?: boolean;
}

/** The booking partner's pages that the menus lead to, by path. */
export const partnerPages: Record<string, PartnerPage> = {
  'search/doctors': {
    name: 'doctors',
    isPublic: true,
    title: 'Book an appointment',
    introduction: 'Free times of the next days. Choose one; you can change it until the day before.',
    rows: [
      ['Dr. Anna Weber, dermatology', 'Tomorrow, 09:20'],
      ['Dr. Ivan Petrov, cardiology', 'Tomorrow, 14:00'],
      ['Dr. Maria Koleva, family medicine', 'Friday, 08:40'],
    ],
  },
  favorites: {
    name: 'favorites',
    title: 'Favorite specialists',
    introduction: 'The specialists you want to find again quickly.',
    rows: [['Dr. Anna Weber', 'Dermatology, Berlin']],
  },
  patient: {
    name: 'myAppointments',
    title: 'My appointments',
    introduction: 'Please come ten minutes early and bring your health card.',
    rows: [
      ['Dr. Anna Weber, follow-up', 'Monday, 10:00'],
      ['Blood test, Sana laboratory', 'Thursday, 07:30'],
    ],
  },
  'waiting-list': {
    name: 'waitingList',
    title: 'Waiting list',
    introduction: 'We write to you as soon as an earlier time becomes free.',
    rows: [['Dr. Ivan Petrov, cardiology', 'Third in line']],
  },
  'patient/history': {
    name: 'pastAppointments',
    title: 'Past appointments',
    introduction: 'Reports of these visits are in your documents.',
    rows: [
      ['Dr. Maria Koleva, yearly check-up', '12 March'],
      ['Dr. Anna Weber, first visit', '3 February'],
    ],
  },
};

export async function drawPartnerPage({ name, title, introduction, rows }: PartnerPage): Promise<string> {
  const template = await readFile(new URL('../site/partner.html', import.meta.url), 'utf8');
  const parts: Record<string, string> = {
    NAME: name,
    TITLE: title,
    INTRODUCTION: introduction,
    ROWS: rows.map(([what, when]) => `<li><strong>${what}</strong><span>${when}</span></li>`).join(''),
  };
  return template.replace(/%([A-Z]+)%/g, (_all, key: string) => parts[key]!);
}
