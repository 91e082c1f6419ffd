/*
 * Supplies Martha's illnesses as plain data in two lists, one of conditions that go on and one of
 * conditions that have ended, joined into the exported list. `giveIllnesses` turns each entry into
 * a condition and a treatment and derives the past events from them. Days count back from today,
 * so a larger number is earlier and the entries of a course must run from large to small.
 * `against` refers to symptoms by their position within the same illness, so inserting or moving a
 * symptom means adjusting these numbers.
 */
import { dust } from '../../messages/findings/dust';
import { text } from '../texts';
import { type Illness, medicine, note, symptom } from './illness';

/**
 * Shared by the flu and the bronchitis in `past`. Only the name is shared: each use becomes a
 * symptom with its own id, course and end. In the bronchitis it begins on day 326, two days after
 * the condition, and is over by day 322.
 */
const fever = text('Fever', 'Fieber', 'Висока температура');
/**
 * Used for the flu and the bronchitis. The dry cough under high blood pressure has a text of its
 * own. In the flu, the cough begins on day 242, one day after the condition, and ends together
 * with it on day 232.
 */
const cough = text('Cough', 'Husten', 'Кашлица');
/**
 * Occurs in both episodes that bear the name from `dust`. In the later one it eases on day 80,
 * eight days after the start of cetirizine on day 88, while the condition itself stays at severity
 * 3 until day 60.
 */
const itchyEyes = text('Itchy eyes', 'Juckende Augen', 'Сърбеж в очите');
/**
 * Second symptom of the later `dust` episode, which is why the cetirizine there has `against: [0,
 * 1]`. The earlier episode lacks this symptom, so its medicine keeps the default, the first
 * symptom.
 */
const runnyNose = text('Runny nose', 'Laufende Nase', 'Хрема');

/**
 * No condition here has `ended`, so each stays active with the last severity of its course: high
 * blood pressure with 4, 3, 2 is stored as 2, with 4 replaced on day 48 and 3 on day 20. When a
 * medicine or dose is changed, the old item ends on the day the new one begins, such as ramipril
 * and candesartan on day 5. `against: []` is needed where a treatment is for none of the symptoms,
 * because leaving it out means the first one. Calcium is taken from day 388, but with `reminded:
 * 90` its answers only begin on day 89.
 */
const active: Illness[] = [
  {
    name: text('High blood pressure', 'Bluthochdruck', 'Високо кръвно налягане'),
    course: [
      [62, 4],
      [48, 3],
      [20, 2],
    ],
    symptoms: [
      symptom(text('Headache', 'Kopfschmerzen', 'Главоболие'), [
        [62, 3],
        [40, 2],
        [12, 1],
      ]),
      symptom(text('Dry cough', 'Trockener Husten', 'Суха кашлица'), [
        [25, 2],
        [12, 3],
        [2, 2],
      ]),
    ],
    notes: [
      note(
        20,
        'Measured every second morning: mostly below 135/85 now.',
        'Jeden zweiten Morgen gemessen: jetzt meist unter 135/85.',
        'Меря през ден сутрин: вече обикновено под 135/85.',
      ),
      note(
        5,
        'The cough comes from ramipril. I have another tablet now.',
        'Der Husten kommt vom Ramipril. Ich habe jetzt eine andere Tablette.',
        'Кашлицата е от рамиприла. Вече имам друга таблетка.',
      ),
    ],
    items: [
      medicine('ramipril', '5 mg', { from: 48, ended: 5, hours: [8] }),
      medicine('candesartan', '8 mg', { from: 5, hours: [8] }),
      {
        name: text('Evening walk', 'Abendspaziergang', 'Вечерна разходка'),
        type: 5,
        from: 48,
        hours: [18],
        weekdays: [1, 3, 5],
        against: [],
      },
    ],
  },
  {
    name: text('Underactive thyroid', 'Schilddrüsen\u00adunterfunktion', 'Намалена функция на щитовидната жлеза'),
    named: 692,
    course: [
      [725, 3],
      [700, 4],
      [600, 3],
      [420, 2],
      [150, 1],
    ],
    symptoms: [
      symptom(text('Fatigue', 'Müdigkeit', 'Умора'), [
        [725, 4],
        [600, 3],
        [420, 2],
        [150, 1],
      ]),
      symptom(
        text('Feeling cold', 'Frieren', 'Зиморничавост'),
        [
          [725, 3],
          [610, 2],
        ],
        430,
      ),
      symptom(text('Dry skin', 'Trockene Haut', 'Суха кожа'), [[700, 2]], 520),
      symptom(
        text('Weight gain', 'Gewichtszunahme', 'Наддаване на тегло'),
        [
          [690, 3],
          [560, 2],
        ],
        330,
      ),
    ],
    notes: [
      note(
        692,
        'It is the thyroid. Beginning with a small dose.',
        'Es ist die Schilddrüse. Beginn mit einer kleinen Dosis.',
        'Било от щитовидната жлеза. Започвам с малка доза.',
      ),
      note(
        388,
        'Calcium only in the evening, far from the thyroid tablet.',
        'Calcium nur abends, mit viel Abstand zur Schilddrüsentablette.',
        'Калций само вечер, далеч от таблетката за щитовидната жлеза.',
      ),
      note(
        88,
        'TSH is good. The dose stays, next blood test in a year.',
        'TSH ist gut. Die Dosis bleibt, nächste Blutprobe in einem Jahr.',
        'TSH е добре. Дозата остава, следващо изследване след година.',
      ),
    ],
    items: [
      medicine('levothyroxine', '25 mcg', { from: 692, ended: 625, hours: [7], against: [0, 1] }),
      medicine('levothyroxine', '50 mcg', { from: 625, hours: [7], against: [0, 1, 3] }),
      {
        name: text('Calcium with vitamin D', 'Calcium mit Vitamin D', 'Калций с витамин D'),
        type: 1,
        from: 388,
        hours: [20],
        reminded: 90,
        against: [],
      },
    ],
  },
  {
    name: text('Knee pain', 'Knieschmerzen', 'Болка в коляното'),
    course: [
      [35, 4],
      [28, 3],
      [12, 2],
      [3, 3],
    ],
    symptoms: [
      symptom(text('Pain on the stairs', 'Schmerzen beim Treppensteigen', 'Болка при качване по стълби'), [
        [35, 4],
        [28, 3],
        [12, 2],
        [3, 3],
      ]),
      symptom(
        text('Swelling', 'Schwellung', 'Подуване'),
        [
          [35, 3],
          [28, 2],
        ],
        18,
      ),
    ],
    notes: [note(3, 'Worse after gardening.', 'Schlimmer nach der Gartenarbeit.', 'По-зле след работа в градината.')],
    items: [
      medicine('paracetamol', '500 mg', { from: 33, ended: 26, hours: [8, 20] }),
      {
        name: text('Physiotherapy', 'Physiotherapie', 'Физиотерапия'),
        type: 3,
        from: 31,
        hours: [10],
        weekdays: [2, 4],
        against: [0, 1],
      },
      { name: text('Knee support', 'Kniebandage', 'Наколенка'), type: 2, from: 33 },
    ],
  },
];

/**
 * Each condition here has `ended`, and its symptoms and treatments must be over by that day;
 * ending on the same day is fine. A condition that comes back is a separate entry, as with the two
 * named by `dust`, beginning on days 478 and 115. Items without `from` begin with the condition:
 * aciclovir runs from day 596 to day 589, so five hours on each of the days 595 to 590 give 30
 * answers. Items without `hours`, such as the cold packs, get neither reminders nor answers. The
 * rehydration solution has `against: [1]` because it is for the second symptom, not the nausea.
 */
const past: Illness[] = [
  {
    name: dust.name,
    course: [
      [115, 2],
      [90, 3],
      [60, 2],
    ],
    ended: 38,
    symptoms: [
      symptom(
        itchyEyes,
        [
          [115, 2],
          [90, 3],
          [80, 2],
        ],
        38,
      ),
      symptom(runnyNose, [[112, 3]], 45),
    ],
    items: [medicine('cetirizine', '10 mg', { from: 88, ended: 38, hours: [21], against: [0, 1] })],
  },
  {
    name: text('Stomach flu', 'Magen-Darm-Grippe', 'Стомашен грип'),
    course: [
      [161, 4],
      [159, 2],
    ],
    ended: 157,
    symptoms: [
      symptom(text('Nausea', 'Übelkeit', 'Гадене'), [[161, 4]], 159),
      symptom(
        text('Diarrhoea', 'Durchfall', 'Диария'),
        [
          [161, 3],
          [159, 2],
        ],
        157,
      ),
    ],
    items: [
      {
        name: text('Rehydration solution', 'Elektrolytlösung', 'Разтвор за рехидратация'),
        type: 1,
        ended: 158,
        against: [1],
      },
    ],
  },
  {
    name: text('Flu', 'Grippe', 'Грип'),
    course: [
      [243, 4],
      [238, 3],
      [235, 2],
    ],
    ended: 232,
    symptoms: [
      symptom(
        fever,
        [
          [243, 4],
          [240, 3],
        ],
        238,
      ),
      symptom(cough, [[242, 3]], 232),
    ],
    items: [medicine('paracetamol', '500 mg', { ended: 238, hours: [8, 14, 20] })],
  },
  {
    name: text('Acute bronchitis', 'Akute Bronchitis', 'Остър бронхит'),
    course: [
      [328, 3],
      [325, 4],
      [318, 2],
    ],
    ended: 309,
    symptoms: [
      symptom(
        cough,
        [
          [328, 3],
          [325, 4],
          [318, 2],
        ],
        309,
      ),
      symptom(fever, [[326, 2]], 322),
    ],
    items: [
      {
        name: text('Thyme cough syrup', 'Thymian-Hustensaft', 'Сироп с мащерка'),
        type: 4,
        from: 327,
        ended: 314,
        hours: [8, 13, 19],
      },
    ],
  },
  {
    name: dust.name,
    course: [
      [478, 3],
      [450, 2],
    ],
    ended: 402,
    symptoms: [
      symptom(
        itchyEyes,
        [
          [478, 3],
          [455, 2],
        ],
        402,
      ),
    ],
    items: [medicine('cetirizine', '10 mg', { from: 470, ended: 402, hours: [21] })],
  },
  {
    name: text('Sprained ankle', 'Verstauchter Knöchel', 'Навехнат глезен'),
    course: [
      [530, 4],
      [527, 3],
      [514, 2],
    ],
    ended: 502,
    symptoms: [
      symptom(
        text('Ankle pain', 'Knöchelschmerzen', 'Болка в глезена'),
        [
          [530, 4],
          [527, 3],
          [514, 2],
        ],
        502,
      ),
    ],
    items: [{ name: text('Cold packs', 'Kühlpackungen', 'Студени компреси'), type: 5, ended: 526 }],
  },
  {
    name: text('Shingles', 'Gürtelrose', 'Херпес зостер'),
    course: [
      [596, 4],
      [590, 3],
      [578, 2],
    ],
    ended: 568,
    symptoms: [
      symptom(
        text('Rash', 'Hautausschlag', 'Обрив'),
        [
          [596, 4],
          [590, 2],
        ],
        575,
      ),
      symptom(
        text('Burning pain', 'Brennender Schmerz', 'Пареща болка'),
        [
          [596, 4],
          [590, 3],
          [578, 2],
        ],
        568,
      ),
    ],
    items: [medicine('aciclovir', '800 mg', { ended: 589, hours: [7, 11, 15, 19, 23], against: [0, 1] })],
  },
  {
    name: text('Back pain', 'Rückenschmerzen', 'Болки в гърба'),
    course: [
      [668, 3],
      [650, 2],
    ],
    ended: 628,
    symptoms: [
      symptom(
        text('Stiff back', 'Steifer Rücken', 'Скованост в гърба'),
        [
          [668, 3],
          [650, 2],
        ],
        628,
      ),
    ],
    items: [
      {
        name: text('Back exercises', 'Rückenübungen', 'Упражнения за гърба'),
        type: 3,
        from: 664,
        ended: 628,
        hours: [18],
      },
    ],
  },
];

/** Illnesses of the patient Martha: a thyroid disease treated for two years, high blood pressure since recently, and
 *  some common illnesses such as flu. */
export const martha: Illness[] = [...active, ...past];
