import { texts } from '../../localization';

type TitleKey = 'doctor' | 'findDoctorTitle' | 'appointmentDetails' | 'findClinicTitle' | 'clinic';

const sections: [beginning: string, title: TitleKey][] = [
  ['/doctor/', 'doctor'],
  ['/doctors', 'findDoctorTitle'],
  ['/patient/appointments', 'appointmentDetails'],
  ['/clinics', 'findClinicTitle'],
  ['/clinic', 'clinic'],
];

const pages: Record<string, TitleKey | 'pastAppointments' | 'mySpecialists' | 'waitingList'> = {
  '/booking': 'appointmentDetails',
  '/booking/error': 'doctor',
  '/patient/history': 'pastAppointments',
  '/favorites': 'mySpecialists',
  '/waiting-list': 'waitingList',
};

interface Header {
  /** true if the page has a header */
  showBack: boolean;
  showBackArrow: boolean;
  /** empty if the page's title isn't known */
  title: string;
}

/** Returns the header for a page of the booking partner. `showBack: false` means that the page has no header at all,
 *  such as a section's first page (`homeUrl`). */
export function headerOf(path: string, homeUrl?: string): Header {
  // The partner's site begins with this list of all doctors, so the header has no back arrow.
  if (path.startsWith('/professionals')) return { showBack: true, showBackArrow: false, title: texts.allProfessionals };
  const key = sections.find(([beginning]) => path.startsWith(beginning))?.[1] ?? pages[path];
  return {
    showBack: path !== homeUrl && path !== '/booking/confirmed',
    showBackArrow: true,
    title: key ? texts[key] : '',
  };
}
