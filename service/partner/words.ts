/*
 * Holds the fixed texts of the booking pages in English, German and Bulgarian and hands them out
 * by key. `Word` is derived from the table's keys, so a new entry can be used as soon as it is in
 * the table, and a removed or misspelled key fails type checking where it is used. `wordsIn` is
 * called first with a language and then with a key, and leaves the choice among the three texts to
 * `inLanguage`. The table is built once, when the module loads, and nothing here changes it
 * afterwards.
 */
import { inLanguage, type Text, text } from '../demo/texts';

/**
 * The arguments of `text` stand in the order English, German, Bulgarian. All of them are strings,
 * so the type checker can't notice two that are swapped. `{0}` in `whose` and `insteadOf` marks
 * the place of a value. It may stand anywhere in the sentence but must occur in all three
 * languages, or the value has no place in one of them. `satisfies` checks that the entries are of
 * type `Text` and still keeps the literal keys, which an annotation with `Record<string, Text>`
 * would widen to `string`.
 */
const words = {
  book: text('Book an appointment', 'Termin buchen', 'Запазване на час'),
  bookLead: text(
    'Free times of the next two weeks. You can move or cancel until the day before.',
    'Freie Termine der nächsten zwei Wochen. Verschieben oder absagen können Sie bis zum Vortag.',
    'Свободни часове през следващите две седмици. Можете да преместите или откажете часа до предния ден.',
  ),
  searchLabel: text('Name, specialty or city', 'Name, Fachgebiet oder Ort', 'Име, специалност или град'),
  search: text('Search', 'Suchen', 'Търсене'),
  nobody: text(
    'Nobody fits that. Try fewer words.',
    'Niemand passt dazu. Versuchen Sie es mit weniger Wörtern.',
    'Никой не отговаря. Опитайте с по-малко думи.',
  ),
  startOver: text('Start over', 'Von vorn beginnen', 'Отначало'),
  next: text('Free from', 'Frei ab', 'Свободен час от'),
  chooseTime: text('Choose a time', 'Wählen Sie eine Zeit', 'Изберете час'),
  byVideo: text('By video', 'Per Video', 'По видео'),
  visit: text('At the practice', 'In der Praxis', 'В кабинета'),
  kind: text('How would you like to meet?', 'Wie möchten Sie sich treffen?', 'Как искате да се срещнете?'),
  whose: text('For {0}', 'Für {0}', 'За {0}'),
  yourAppointment: text('Your appointment', 'Ihr Termin', 'Вашият час'),
  confirm: text('Book', 'Buchen', 'Запазване'),
  otherTime: text('Choose another time', 'Andere Zeit wählen', 'Друг час'),
  booked: text('Your appointment is booked', 'Ihr Termin ist gebucht', 'Часът Ви е запазен'),
  taken: text('This time was taken a moment ago', 'Diese Zeit wurde gerade vergeben', 'Този час току-що беше зает'),
  mine: text('My appointments', 'Meine Termine', 'Моите часове'),
  noneMine: text('You have no appointments.', 'Sie haben keine Termine.', 'Нямате запазени часове.'),
  past: text('Past appointments', 'Vergangene Termine', 'Предишни часове'),
  nonePast: text('There are none yet.', 'Es gibt noch keine.', 'Все още няма такива.'),
  favorites: text('Favorite specialists', 'Bevorzugte Spezialisten', 'Любими специалисти'),
  noFavorites: text(
    'Mark a specialist to find them here.',
    'Merken Sie sich Spezialisten, dann finden Sie sie hier.',
    'Отбележете специалист, за да го намирате тук.',
  ),
  addFavorite: text('Add to favorites', 'Zu den Favoriten', 'Към любимите'),
  removeFavorite: text('Remove from favorites', 'Aus den Favoriten entfernen', 'Премахване от любимите'),
  waiting: text('Waiting list', 'Warteliste', 'Списък на чакащите'),
  noneWaiting: text(
    'You are on no list. Whoever has no free time offers one.',
    'Sie stehen auf keiner Liste. Wo nichts frei ist, wird eine angeboten.',
    'Не сте в списък. Когато няма свободни часове, Ви се предлага такъв.',
  ),
  move: text('Move', 'Verschieben', 'Промяна на часа'),
  moveTo: text('Move the appointment?', 'Termin verschieben?', 'Промяна на часа?'),
  insteadOf: text('Instead of {0}', 'Statt {0}', 'Вместо {0}'),
  moveNow: text('Yes, move it', 'Ja, verschieben', 'Да, промени го'),
  moved: text('Your appointment has been moved.', 'Ihr Termin ist verschoben.', 'Часът Ви е променен.'),
  cancel: text('Cancel the appointment', 'Termin absagen', 'Отказ от часа'),
  sureToCancel: text(
    'Do you really want to cancel this appointment? Somebody else will get the time.',
    'Möchten Sie diesen Termin wirklich absagen? Die Zeit bekommt dann jemand anderes.',
    'Наистина ли искате да откажете този час? Друг ще може да го запази.',
  ),
  moneyBack: text('You get your money back.', 'Sie bekommen Ihr Geld zurück.', 'Ще получите парите си обратно.'),
  consultationBack: text(
    'You get your consultation back.',
    'Sie bekommen Ihre Konsultation zurück.',
    'Ще получите консултацията си обратно.',
  ),
  cancelNow: text('Yes, cancel it', 'Ja, absagen', 'Да, откажи го'),
  cancelled: text('Cancelled', 'Abgesagt', 'Отказан'),
  pay: text('Pay', 'Bezahlen', 'Плащане'),
  toBePaid: text('To be paid', 'Noch zu bezahlen', 'Очаква плащане'),
  conversation: text('Show the conversation', 'Zum Gespräch', 'Към разговора'),
  write: text('Write a message', 'Nachricht schreiben', 'Съобщение'),
  calendar: text('Add to my calendar', 'In meinen Kalender', 'Към моя календар'),
  signIn: text('Please sign in', 'Bitte melden Sie sich an', 'Моля, влезте'),
  toSignIn: text('Sign in', 'Anmelden', 'Вход'),
  unknown: text('There is nothing here any more', 'Hier ist nichts mehr', 'Тук вече няма нищо'),
  failed: text(
    'That did not work. Please try again.',
    'Das hat nicht geklappt. Bitte versuchen Sie es noch einmal.',
    'Не се получи. Моля, опитайте отново.',
  ),
} satisfies Record<string, Text>;

/**
 * Union of the literal keys. With keys widened to `string`, a misspelled word would compile and
 * its lookup would give `undefined`.
 */
export type Word = keyof typeof words;

/**
 * Curried, so that a page fixes the language once and then names only keys: with German as the
 * language, `move` gives "Verschieben". No value for `{0}` can be passed here, so whoever asks for
 * `whose` or `insteadOf` has to fill the placeholder.
 */
export const wordsIn =
  (language: string) =>
  (word: Word): string =>
    inLanguage(words[word], language);
