import type { AssociatedDoctor, DirectoryDoctor } from '../../src/doctors';
import type { SubscriptionPlan } from '../../src/payments';
import { clinics } from './clinics';
import { bookingSiteOf, listedDoctors } from './directory-doctors';
import { type DoctorFacts, doctors } from './doctors';
import { SPECIALTIES } from './property-tags';
import { daysAgo, multilingual, text } from './texts';

const DAY = 86_400_000;
const PICTURE = '1';

const words = (...languages: Parameters<typeof text>) => multilingual(text(...languages));
const heartCentre = words('Heart Centre Varna', 'Herzzentrum Varna', 'Сърдечен център Варна');
const HEART_CENTRE = '5f00000000000000000000a1';

const plan = (consultations: number, months: number, price: number, description = ''): SubscriptionPlan => ({
  description,
  consultations,
  months,
  price: { price, currency: 'EUR' },
  consultationPrice: { price: price / consultations },
});

/** Data in which some doctors differ from the others, by the doctor's code. Examples are prices, the clinic, and who
 *  may write to the doctor. */
const peculiarities: Record<string, Partial<DirectoryDoctor>> = {
  WEBER: {
    parentHospitalId: HEART_CENTRE,
    parentHospitalName: heartCentre,
    website: 'https://anna-weber.example',
    bookingSite: bookingSiteOf('5f0000000000000000000001'),
    prepaymentType: 'depositPrepayment',
    depositPrice: { price: 15, sign: 'EUR' },
    prepaymentSetting: { consultationDuration: 5 * DAY },
    subscriptionSetting: {
      approveSubscription: false,
      subscriptionPlans: [
        plan(3, 3, 130),
        plan(10, 12, 350, words('A year with your heart', 'Ein Jahr fürs Herz', 'Година за сърцето')),
      ],
    },
    patientSetting: { hasVideoCalendar: true },
    acceptedVouchers: [{ voucher_policy: 'vemora-care' }],
    hasAssistant: true,
    protocols: ['blood-pressure', 'smoke-free'],
  },
  PETROV: {
    prices: [{ price: 45, sign: 'EUR' }],
    prepaymentType: 'fullPrepayment',
    prepaymentSetting: { consultationDuration: 3 * DAY },
    acceptedVouchers: [{ voucher_policy: 'vemora-care' }],
    protocols: ['smoke-free'],
  },
  KOLEVA: {
    bookingSite: bookingSiteOf('5f0000000000000000000003'),
    prices: [{ price: 70, sign: 'EUR' }],
    prepaymentType: 'fullPrepayment',
    patientSetting: {
      onlyVisitedPatients: true,
      coordinators: [{ userId: '5f00000000000000000000c7', name: words('Nina Berg', 'Nina Berg', 'Нина Берг') }],
    },
  },
  MARTIN: { prices: [{ price: 52.5, sign: 'GBP' }] },
  PAPAS: {
    prices: [{ price: 90, sign: 'GBP' }],
    patientSetting: { hasVideoCalendar: true },
    awayMode: {
      untilDate: daysAgo(-6),
      receiveUrgentMessages: true,
      awayCustomText: words(
        'I am at a congress this week.',
        'Diese Woche bin ich auf einem Kongress.',
        'Тази седмица съм на конгрес.',
      ),
    },
  },
};

const entryOf = (doctor: DoctorFacts): DirectoryDoctor => ({
  doctorId: doctor.doctorId,
  name: multilingual(doctor.name),
  institution: multilingual(doctor.institution),
  specialty: [SPECIALTIES[doctor.specialty]],
  customSpecialty: '',
  about: multilingual(doctor.about),
  title: doctor.title ?? 'dr',
  approved: true,
  profileImage: `${doctor.doctorId}-${PICTURE}`,
  profileImageId: PICTURE,
  experience: doctor.experience,
  location: doctor.location,
  cityName: multilingual(doctor.city),
  website: '',
  bookingSite: '',
  languages: doctor.languages,
  connectApproval: doctor.connectApproval ?? false,
  responseType: doctor.responseType,
  prices: [{ price: doctor.price, sign: 'EUR' }],
  patientSetting: {},
  ratingScore: doctor.rating,
  acceptedVouchers: [],
  isHospital: false,
  hasAssistant: false,
  protocols: [],
  assets: { isIsolated: false },
  ...peculiarities[doctor.code],
});

/** Doctors and clinics of the directory, by the code on their card. */
export const directory = new Map<string, DirectoryDoctor>([
  ...doctors.map((doctor) => [doctor.code, entryOf(doctor)] as const),
  [
    'HEARTS',
    {
      doctorId: HEART_CENTRE,
      isHospital: true,
      name: heartCentre,
      about: words(
        'Examinations, operations and rehabilitation for the heart, by the sea.',
        'Untersuchungen, Operationen und Rehabilitation fürs Herz, direkt am Meer.',
        'Прегледи, операции и рехабилитация за сърцето, край морето.',
      ),
      specialty: [SPECIALTIES.cardiology],
      location: 'bg',
      cityName: words('Varna', 'Varna', 'Варна'),
      website: 'https://heart-centre.example',
      profileImage: `${HEART_CENTRE}-1`,
      ratingScore: { avg: 4.6, count: 540 },
      approved: true,
    },
  ],
  // Doctor of a clinic that shows its patients only its own doctors.
  [
    'LINDEN',
    {
      doctorId: '5f00000000000000000000a2',
      name: words('Eva Linden', 'Eva Linden', 'Ева Линден'),
      title: 'dr',
      specialty: [SPECIALTIES.neurology],
      location: 'gb',
      cityName: words('London', 'London', 'Лондон'),
      languages: ['en', 'de'],
      experience: 17,
      prices: [{ price: 60, sign: 'GBP' }],
      ratingScore: { avg: 4.8, count: 96 },
      // This doctor accepts the demo patient's voucher, because patients with a voucher find only such doctors.
      acceptedVouchers: [{ voucher_policy: 'vemora-care' }],
      assets: {
        isIsolated: true,
        groupCode: 'linden',
        isolationName: words('Linden Clinic', 'Lindenklinik', 'Клиника Линден'),
      },
    },
  ],
  // Doctor who has just registered, so all other data is missing.
  ['STONE', { doctorId: '5f00000000000000000000a3', name: 'Nadia Stone' }],
  ...[...clinics, ...listedDoctors].map((entry) => [`D${entry.doctorId.slice(-4)}`.toUpperCase(), entry] as const),
]);

/** Text in place of the clinic's name, so that patients know that a program plays the doctor. */
export const played: AssociatedDoctor = {
  parentHospitalId: undefined,
  parentHospitalName: words('Demo: a program', 'Demo: ein Programm', 'Демо: програма'),
};

/** Fields whose names are the same in the directory and in connections. The directory's other fields get the prefix
 *  "doctor" in connections. */
const SHARED = ['doctorId', 'isHospital', 'parentHospitalId', 'parentHospitalName', 'ordavioProfileFields'];

/** Converts a doctor from the directory into the form for connections, in which the field "name" is called
 *  "doctorName". */
export function associatedDoctor(doctor: DirectoryDoctor): AssociatedDoctor {
  const nameOf = (name: string) => (SHARED.includes(name) ? name : `doctor${name[0]!.toUpperCase()}${name.slice(1)}`);
  return { ...Object.fromEntries(Object.entries(doctor).map(([name, value]) => [nameOf(name), value])), ...played };
}
