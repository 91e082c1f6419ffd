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
  showBack: boolean;
  showBackArrow: boolean;
  /** empty: the page isn't known by name */
  title: string;
}

/** What stands above a page of the partner. `homeUrl` is the first one of its section, which has no header. */
export function headerOf(path: string, homeUrl?: string): Header {
  // Where the partner lists everybody there is nothing to go back to.
  if (path.startsWith('/professionals')) return { showBack: true, showBackArrow: false, title: texts.allProfessionals };
  const key = sections.find(([beginning]) => path.startsWith(beginning))?.[1] ?? pages[path];
  return {
    showBack: path !== homeUrl && path !== '/booking/confirmed',
    showBackArrow: true,
    title: key ? texts[key] : '',
  };
}
