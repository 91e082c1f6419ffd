/*
 * Holds the basic facts about the doctors whom the demo patient knows, with texts in three
 * languages. `entryOf` in `directory.ts` converts each of them into a directory entry, fills in
 * defaults and then lays the doctor's `peculiarities` over the result, so a value here isn't
 * necessarily the one that the directory shows. The code links the two: it is the key of the
 * directory and of the peculiarities.
 */
import type { ResponseType } from '../../src/doctors';
import type { SPECIALTIES } from './property-tags';
import { type Text, text } from './texts';

export interface DoctorFacts {
  /**
   * `directory.ts` repeats some of these ids in booking addresses, so a changed id has to be
   * changed there too.
   */
  doctorId: string;
  /** code by which patients find the doctor */
  code: string;
  name: Text;
  institution: Text;
  about: Text;
  /**
   * Key and not the directory's own value, which `entryOf` looks up in `SPECIALTIES`. A misspelt
   * key doesn't compile.
   */
  specialty: keyof typeof SPECIALTIES;
  /**
   * Without a title, the directory shows "dr".
   */
  title?: 'dr' | 'assocprof' | 'prof';
  experience: number;
  location: string;
  city: Text;
  /**
   * The directory entry refers to this same array, not to a copy, so a change to one also changes
   * the other. The same is true of `rating`.
   */
  languages: string[];
  /** usual time until an answer, from 1 (an hour) to 5 (two days) */
  responseType: ResponseType;
  /**
   * Counts as euros, unless the peculiarities replace the whole list of prices. ROSSI stays at 30
   * EUR, whereas the 60 of MARTIN becomes 52.5 GBP.
   */
  price: number;
  rating: { avg: number; count: number };
  /**
   * If it is missing, the directory entry gets `false`.
   */
  connectApproval?: boolean;
}

/**
 * Codes must be unique, also among the entries that `directory.ts` adds, because in a `Map` the
 * later entry replaces the earlier one. Peculiarities are looked up by a plain string, so after a
 * code is renamed in only one place, the doctor loses them without an error from the compiler.
 */
export const doctors: DoctorFacts[] = [
  {
    doctorId: '5f0000000000000000000001',
    code: 'WEBER',
    name: text('Anna Weber', 'Anna Weber', 'Анна Вебер'),
    institution: text('Heart Centre Varna', 'Herzzentrum Varna', 'Сърдечен център Варна'),
    about: text(
      'Cardiologist with a focus on high blood pressure and on living well with a heart condition.',
      'Kardiologin mit Schwerpunkt Bluthochdruck und gutes Leben mit einer Herzerkrankung.',
      'Кардиолог с интерес към високото кръвно налягане и добрия живот със сърдечно заболяване.',
    ),
    specialty: 'cardiology',
    experience: 18,
    location: 'bg',
    city: text('Varna', 'Varna', 'Варна'),
    languages: ['en', 'de', 'bg'],
    responseType: 2,
    price: 45,
    rating: { avg: 4.8, count: 212 },
  },
  {
    doctorId: '5f0000000000000000000002',
    code: 'PETROV',
    name: text('Ivan Petrov', 'Ivan Petrov', 'Иван Петров'),
    institution: text('Family Practice Petrov', 'Hausarztpraxis Petrov', 'Семейна практика Петров'),
    about: text(
      'Family doctor for three generations in the same quarter.',
      'Hausarzt für drei Generationen im selben Viertel.',
      'Семеен лекар на три поколения от един квартал.',
    ),
    specialty: 'general',
    experience: 27,
    location: 'bg',
    city: text('Sofia', 'Sofia', 'София'),
    languages: ['bg', 'en'],
    responseType: 3,
    price: 25,
    rating: { avg: 4.6, count: 148 },
  },
  {
    doctorId: '5f0000000000000000000003',
    code: 'KOLEVA',
    name: text('Maria Koleva', 'Maria Koleva', 'Мария Колева'),
    institution: text('Skin Clinic Sofia', 'Hautklinik Sofia', 'Клиника за кожата София'),
    about: text(
      'Looks at moles and rashes by picture and tells you when a visit is needed.',
      'Beurteilt Muttermale und Ausschläge anhand von Bildern und sagt, wann ein Besuch nötig ist.',
      'Преглежда бенки и обриви по снимка и казва кога е нужен преглед на място.',
    ),
    specialty: 'dermatology',
    title: 'assocprof',
    experience: 15,
    location: 'bg',
    city: text('Sofia', 'Sofia', 'София'),
    languages: ['bg', 'en'],
    responseType: 4,
    price: 35,
    rating: { avg: 4.7, count: 96 },
  },
  {
    doctorId: '5f0000000000000000000004',
    code: 'MARTIN',
    name: text('Paul Martin', 'Paul Martin', 'Пол Мартин'),
    institution: text('Joint and Sports Clinic', 'Klinik für Gelenke und Sport', 'Клиника за стави и спорт'),
    about: text(
      'Treats knees and shoulders, with exercise first and surgery last.',
      'Behandelt Knie und Schultern: zuerst Bewegung, zuletzt Operation.',
      'Лекува колена и рамене: първо с движение, последно с операция.',
    ),
    specialty: 'orthopaedics',
    experience: 12,
    location: 'gb',
    city: text('London', 'London', 'Лондон'),
    languages: ['en', 'fr'],
    responseType: 5,
    price: 60,
    rating: { avg: 4.4, count: 57 },
  },
  {
    doctorId: '5f0000000000000000000005',
    code: 'ROSSI',
    name: text('Sofia Rossi', 'Sofia Rossi', 'София Роси'),
    institution: text("Children's Practice Bella", 'Kinderarztpraxis Bella', 'Детски кабинет Бела'),
    about: text(
      'Paediatrician. Parents may write at any time of the day.',
      'Kinderärztin. Eltern können zu jeder Tageszeit schreiben.',
      'Педиатър. Родителите могат да пишат по всяко време на деня.',
    ),
    specialty: 'paediatrics',
    experience: 9,
    location: 'bg',
    city: text('Plovdiv', 'Plowdiw', 'Пловдив'),
    languages: ['en', 'it', 'bg'],
    responseType: 1,
    price: 30,
    rating: { avg: 4.9, count: 310 },
  },
  {
    doctorId: '5f0000000000000000000006',
    code: 'PAPAS',
    name: text('Irene Papas', 'Irene Papas', 'Ирена Папас'),
    institution: text('Institute of Endocrinology', 'Institut für Endokrinologie', 'Институт по ендокринология'),
    about: text(
      'Thyroid and diabetes, also by video.',
      'Schilddrüse und Diabetes, auch per Video.',
      'Щитовидна жлеза и диабет, също и по видео.',
    ),
    specialty: 'endocrinology',
    title: 'prof',
    experience: 31,
    location: 'gb',
    city: text('Leeds', 'Leeds', 'Лийдс'),
    languages: ['en', 'gr'],
    responseType: 5,
    price: 80,
    rating: { avg: 4.5, count: 73 },
    connectApproval: true,
  },
];
