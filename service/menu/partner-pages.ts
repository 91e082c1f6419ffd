/*
 * Holds the content of the booking partner's pages in three languages and draws any of them as
 * HTML. A page is found by its path in `partnerPages`; drawing picks one language, escapes the
 * texts, turns the rows into list items and hands everything to the template `partner.html`. The
 * content is constant, so times such as "Tomorrow, 09:20" read the same on every day.
 */
import { inLanguage, type Text, text } from '../demo/texts';
import { escaped } from '../site/document';
import { fillPage } from '../site/fill-page';

/**
 * Content of one page. The path is not part of it, because it is the key in `partnerPages`, and
 * the two often differ: the page at `patient` has the name `myAppointments`.
 */
interface PartnerPage {
  /** by which the menu knows the page */
  name: string;
  /**
   * Plain text, like the introduction and the rows: it is escaped when the page is drawn, so tags
   * in it would show up as characters.
   */
  title: Text;
  /**
   * Stands apart from the rows and is needed even for a page whose `rows` are empty.
   */
  introduction: Text;
  /** what stands left and right in each row */
  rows: [Text, Text][];
  /** open to everybody, not only to patients who are signed in */
  isPublic?: boolean;
}

/** The booking partner's pages that the menus lead to, by path. */
export const partnerPages: Record<string, PartnerPage> = {
  'search/doctors': {
    name: 'doctors',
    isPublic: true,
    title: text('Book an appointment', 'Termin buchen', 'Запазете час'),
    introduction: text(
      'Free times of the next days. Choose one; you can change it until the day before.',
      'Freie Termine der nächsten Tage. Bis zum Vortag können Sie Ihren noch ändern.',
      'Свободни часове през следващите дни. Изберете един; можете да го промените до предния ден.',
    ),
    rows: [
      [
        text('Dr. Anna Weber, dermatology', 'Dr. Anna Weber, Dermatologie', 'Д-р Анна Вебер, дерматология'),
        text('Tomorrow, 09:20', 'Morgen, 9:20 Uhr', 'Утре, 9:20 ч.'),
      ],
      [
        text('Dr. Ivan Petrov, cardiology', 'Dr. Ivan Petrov, Kardiologie', 'Д-р Иван Петров, кардиология'),
        text('Tomorrow, 14:00', 'Morgen, 14:00 Uhr', 'Утре, 14:00 ч.'),
      ],
      [
        text(
          'Dr. Maria Koleva, family medicine',
          'Dr. Maria Koleva, Allgemeinmedizin',
          'Д-р Мария Колева, обща медицина',
        ),
        text('Friday, 08:40', 'Freitag, 8:40 Uhr', 'Петък, 8:40 ч.'),
      ],
    ],
  },
  favorites: {
    name: 'favorites',
    title: text('Favorite specialists', 'Bevorzugte Spezialisten', 'Любими специалисти'),
    introduction: text(
      'The specialists you want to find again quickly.',
      'Alle, die Sie schnell wiederfinden möchten.',
      'Специалистите, които искате да намирате бързо.',
    ),
    rows: [
      [
        text('Dr. Anna Weber', 'Dr. Anna Weber', 'Д-р Анна Вебер'),
        text('Dermatology, Berlin', 'Dermatologie, Berlin', 'Дерматология, Берлин'),
      ],
    ],
  },
  patient: {
    name: 'myAppointments',
    title: text('My appointments', 'Meine Termine', 'Моите часове'),
    introduction: text(
      'Please come ten minutes early and bring your health card.',
      'Bitte kommen Sie zehn Minuten früher und bringen Sie Ihre Gesundheitskarte mit.',
      'Моля, елате десет минути по-рано и носете здравната си карта.',
    ),
    rows: [
      [
        text('Dr. Anna Weber, follow-up', 'Dr. Anna Weber, Kontrolle', 'Д-р Анна Вебер, контролен преглед'),
        text('Monday, 10:00', 'Montag, 10:00 Uhr', 'Понеделник, 10:00 ч.'),
      ],
      [
        text('Blood test, Sana laboratory', 'Blutabnahme, Labor Sana', 'Кръвни изследвания, лаборатория „Сана“'),
        text('Thursday, 07:30', 'Donnerstag, 7:30 Uhr', 'Четвъртък, 7:30 ч.'),
      ],
    ],
  },
  'waiting-list': {
    name: 'waitingList',
    title: text('Waiting list', 'Warteliste', 'Списък с чакащи'),
    introduction: text(
      'We write to you as soon as an earlier time becomes free.',
      'Wir schreiben Ihnen, sobald ein früherer Termin frei wird.',
      'Ще Ви пишем, щом се освободи по-ранен час.',
    ),
    rows: [
      [
        text('Dr. Ivan Petrov, cardiology', 'Dr. Ivan Petrov, Kardiologie', 'Д-р Иван Петров, кардиология'),
        text('Third in line', 'Platz 3', 'Трети поред'),
      ],
    ],
  },
  'patient/history': {
    name: 'pastAppointments',
    title: text('Past appointments', 'Vergangene Termine', 'Минали часове'),
    introduction: text(
      'Reports of these visits are in your documents.',
      'Die Berichte dazu finden Sie in Ihren Dokumenten.',
      'Докладите от тези посещения са в документите Ви.',
    ),
    rows: [
      [
        text('Dr. Maria Koleva, yearly check-up', 'Dr. Maria Koleva, Vorsorge', 'Д-р Мария Колева, годишен преглед'),
        text('12 March', '12. März', '12 март'),
      ],
      [
        text('Dr. Anna Weber, first visit', 'Dr. Anna Weber, erster Besuch', 'Д-р Анна Вебер, първо посещение'),
        text('3 February', '3. Februar', '3 февруари'),
      ],
    ],
  },
};

/**
 * Draws the page in the given language. It doesn't look at `isPublic`, so whether the visitor may
 * see the page has to be decided before the call. Only `search/doctors` is marked as open to
 * everybody; a page without the mark counts as one for signed-in patients.
 */
export function drawPartnerPage({ name, title, introduction, rows }: PartnerPage, language: string): Promise<string> {
  // Chooses the language first and escapes the result, so that characters with a meaning in HTML,
  // such as "&" or "<", appear as text. Each text of the page has to pass through here, including
  // both halves of a row.
  const say = (value: Text) => escaped(inLanguage(value, language));
  // The row markup is made here, after its texts were escaped; escaping the joined rows again
  // would show the tags to the reader. `name` is passed on as it stands, because it is an
  // identifier and not a text for readers.
  return fillPage('partner.html', language, {
    name,
    title: say(title),
    introduction: say(introduction),
    rows: rows.map(([what, when]) => `<li><strong>${say(what)}</strong><span>${say(when)}</span></li>`).join(''),
  });
}
