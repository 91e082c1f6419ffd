/*
 * Generates the directory's invented doctors by arithmetic on each person's position in the lists
 * of `names`. For each country, `listed` turns a name into a finished entry, with the city and
 * clinic chosen from `cities` and `clinics`, the price and languages from `habits` and the
 * description from `about`. This runs once, while the module loads, and also fills `tagsOfDoctors`
 * for the US. A name inserted in the middle of a list therefore changes the ids and data of the
 * people after it.
 */
import type { DirectoryDoctor, ResponseType } from '../../src/doctors';
import { cities, clinics } from './clinics';
import { type Name, names } from './directory-names';
import { SPECIALTIES, type Specialty, specialtyOf } from './property-tags';
import { reviews } from './reviews';
import { daysAgo, multilingual, type Text, text } from './texts';

/** Property tags, by the doctor's id, such as the US states for which a doctor is licensed. Searches use these tags,
 *  but patients don't see them. */
export const tagsOfDoctors = new Map<string, Record<string, string[]>>();

/**
 * Follows the keys of `names`, so a country added there doesn't compile until `habits` has an
 * entry for it.
 */
type Country = keyof typeof names;

/** Invented address of the website on which patients book appointments with these doctors. */
export const BOOKING_SITE = 'https://booking.ordavio.example';

export const bookingSiteOf = (doctorId: string): string => `${BOOKING_SITE}/doctor/${doctorId}`;

const about: Record<Specialty, Text> = {
  coordinator: text(
    'Finds the right doctor for you.',
    'Findet die richtigen Ärzte für Sie.',
    'Намира подходящия лекар.',
  ),
  general: text('The first to ask, whatever it is.', 'Erste Adresse für alle Fragen.', 'Първият, когото да попитате.'),
  cardiology: text(
    'Blood pressure, rhythm and heart failure.',
    'Blutdruck, Rhythmus und Herzschwäche.',
    'Кръвно налягане, ритъм и сърдечна недостатъчност.',
  ),
  dermatology: text(
    'Moles, eczema and acne, also by picture.',
    'Muttermale, Ekzeme und Akne, auch per Bild.',
    'Бенки, екземи и акне, също и по снимка.',
  ),
  orthopaedics: text('Back, knees and shoulders.', 'Rücken, Knie und Schultern.', 'Гръб, колена и рамене.'),
  paediatrics: text(
    'For children from birth to 18.',
    'Für Kinder von der Geburt bis 18.',
    'За деца от раждането до 18 години.',
  ),
  endocrinology: text(
    'Diabetes, thyroid and hormones.',
    'Diabetes, Schilddrüse und Hormone.',
    'Диабет, щитовидна жлеза и хормони.',
  ),
  neurology: text(
    'Headache, dizziness and numbness.',
    'Kopfschmerz, Schwindel und Taubheit.',
    'Главоболие, световъртеж и изтръпване.',
  ),
  ophthalmology: text(
    'Eye pressure, cataract and dry eyes.',
    'Augendruck, Grauer Star und trockene Augen.',
    'Очно налягане, катаракта и сухи очи.',
  ),
  gynaecology: text(
    'Pregnancy, cycle and prevention.',
    'Schwangerschaft, Zyklus und Vorsorge.',
    'Бременност, цикъл и профилактика.',
  ),
  otolaryngology: text('Hearing, sinuses and voice.', 'Gehör, Nebenhöhlen und Stimme.', 'Слух, синуси и глас.'),
  psychiatry: text('Anxiety, sleep and depression.', 'Angst, Schlaf und Depression.', 'Тревожност, сън и депресия.'),
  gastroenterology: text('Stomach, bowel and liver.', 'Magen, Darm und Leber.', 'Стомах, черва и черен дроб.'),
  urology: text(
    'Kidney stones, bladder and prostate.',
    'Nierensteine, Blase und Prostata.',
    'Бъбречни камъни, пикочен мехур и простата.',
  ),
  pulmonology: text(
    'Asthma, cough and sleep apnoea.',
    'Asthma, Husten und Schlafapnoe.',
    'Астма, кашлица и сънна апнея.',
  ),
  dentistry: text('Teeth and gums, without fear.', 'Zähne und Zahnfleisch, ohne Angst.', 'Зъби и венци, без страх.'),
};

/** Currency, basic price and languages of the doctors in each country. */
const habits: Record<Country, { currency: string; price: number; languages: string[][] }> = {
  bg: { currency: 'EUR', price: 20, languages: [['bg', 'en'], ['bg'], ['bg', 'de'], ['bg', 'en', 'ru']] },
  gb: { currency: 'GBP', price: 45, languages: [['en'], ['en', 'fr'], ['en', 'de'], ['en', 'es']] },
  us: { currency: 'USD', price: 60, languages: [['en'], ['en', 'es']] },
};

/** States in which US doctors are licensed. The list begins with the states of the cities in `cities.us`, in the same
 *  order. */
const STATES = ['WA', 'NY', 'TX', 'CA', 'FL', 'IL'];

/** Popular specialties. Each doctor who doesn't work in a clinic has one of these. */
const POPULAR = [
  'dermatology',
  'general',
  'gynaecology',
  'cardiology',
  'paediatrics',
  'psychiatry',
  'neurology',
] as const;
const practice = (city: Text) => text(`Practice in ${city.en}`, `Praxis in ${city.de}`, `Кабинет в ${city.bg}`);

/** Creates a doctor from `index` and not by chance, so that the data are the same after each start. */
function listed({ name }: Name, index: number, country: Country, first: number): DirectoryDoctor {
  // Doctors are dealt out to the cities in turn, and `round` counts the completed passes through
  // the cities. With four cities, index 9 gives place 1 and round 2.
  const place = index % cities[country].length;
  const city = cities[country][place]!;
  const round = Math.floor(index / cities[country].length);
  const near = clinics.filter(({ cityName }) => cityName === multilingual(city));
  // The extra 1 leaves one turn that points past the end of `near`, so that `clinic` is undefined
  // and the doctor gets a practice instead. With two clinics, rounds 0 and 1 get them, round 2
  // gets none, and round 3 starts again.
  const clinic = near[round % (near.length + 1)];
  const offered = clinic?.specialty ?? POPULAR.map((key) => SPECIALTIES[key]);
  // The specialty moves on only after the city's clinics and the practice have each had a turn. At
  // place 1 with two clinics, round 5 has no clinic, and (1 + 2) % 7 = 3 picks cardiology. A
  // clinic's list mustn't be empty, because the remainder would be NaN.
  const specialty = offered[(Math.floor(round / (near.length + 1)) + place * 2) % offered.length]!;
  const { currency, languages, price } = habits[country];
  // Each country's ids start at a multiple of 256, so a longer list would run into the next
  // country's ids. Index 10 of the second country gives 266, which is 10a in hexadecimal, and
  // `directory.ts` makes the card code D110A from the last four characters.
  const doctorId = `5f0000000000000000001${(first + index).toString(16).padStart(3, '0')}`;
  // Place 1 and round 2 give NY and FL. The 6 is the length of `STATES` and has to change with it.
  if (country === 'us')
    tagsOfDoctors.set(doctorId, { UsStateSystemTag: [STATES[place]!, STATES[(place + 1 + round) % 6]!] });
  // The multipliers share no factor with their divisors, so neighbours differ and the values run
  // through the whole range before they repeat. Index 3 in Bulgaria costs 20 + (21 % 12) * 5 = 65.
  // The two tests for titles can't both be true for one index.
  return {
    doctorId,
    name: multilingual(name),
    institution: clinic?.name ?? multilingual(practice(city)),
    ...(clinic && { parentHospitalId: clinic.doctorId, parentHospitalName: clinic.name }),
    specialty: [specialty],
    about: multilingual(about[specialtyOf(specialty)!]),
    title: index % 9 === 4 ? 'prof' : index % 6 === 2 ? 'assocprof' : 'dr',
    approved: true,
    profileImage: `${doctorId}-1`,
    profileImageId: '1',
    experience: 15 + ((index * 7) % 23),
    location: country,
    cityName: multilingual(city),
    languages: languages[index % languages.length],
    connectApproval: index % 7 === 3,
    responseType: (1 + ((index * 3) % 5)) as ResponseType,
    prices: [{ price: price + ((index * 7) % 12) * 5, sign: currency }],
    ...(index % 5 < 2
      ? { patientSetting: { hasVideoCalendar: true }, bookingSite: bookingSiteOf(doctorId) }
      : { patientSetting: {} }),
    awayMode: index % 17 === 5 ? { untilDate: daysAgo(-4 - (index % 9)) } : undefined,
    // New doctors have no score.
    ratingScore:
      index % 11 === 7
        ? undefined
        : { avg: 3.9 + ((index * 5) % 12) / 10, count: reviews.length + ((index * 37) % 290) },
    acceptedVouchers: index % 3 ? [{ voucher_policy: 'vemora-care' }] : [],
  };
}

const countries = Object.entries(names) as [Country, Name[]][];

export const listedDoctors: DirectoryDoctor[] = countries.flatMap(([country, people], order) =>
  people.map((person, index) => listed(person, index, country, order * 256)),
);
