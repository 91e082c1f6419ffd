import { type Text, text } from '../demo/texts';

/** What the pages of the site say, by the names in their markup. */
export const siteTexts: Record<string, Text> = {
  title: text(
    'Vemora: a doctor, wherever you are',
    'Vemora: ärztlicher Rat, wo immer Sie sind',
    'Vemora: лекар, където и да сте',
  ),
  skip: text('Skip to content', 'Zum Inhalt', 'Към съдържанието'),
  site: text('Site', 'Website', 'Сайт'),
  how: text('How it works', 'So funktioniert es', 'Как работи'),
  doctors: text('Doctors', 'Ärztinnen und Ärzte', 'Лекари'),
  questions: text('Questions', 'Fragen', 'Въпроси'),
  entry: text('My health', 'Meine Gesundheit', 'Моето здраве'),
  welcome: text('Welcome', 'Willkommen', 'Добре дошли'),
  heading: text('A doctor, wherever you are', 'Ärztlicher Rat, wo immer Sie sind', 'Лекар, където и да сте'),
  lead: text(
    'Describe what troubles you, add a picture if it helps, and a doctor answers in writing or by video. Usually within three hours, also on Sundays.',
    'Beschreiben Sie Ihre Beschwerden, auf Wunsch mit einem Bild. Die Antwort kommt schriftlich oder per Video, meist innerhalb von drei Stunden, auch sonntags.',
    'Опишете какво Ви тревожи, добавете снимка, ако помага, и лекар ще Ви отговори писмено или по видео. Обикновено до три часа, и в неделя.',
  ),
  ask: text('Ask a doctor', 'Jetzt fragen', 'Попитайте лекар'),
  conversation: text('A conversation with a doctor', 'Ein Gespräch mit einer Ärztin', 'Разговор с лекар'),
  rash: text(
    'The rash on my arm came back after two weeks. Is it the new medicine?',
    'Der Ausschlag am Arm ist nach zwei Wochen wieder da. Liegt es am neuen Medikament?',
    'Обривът на ръката ми се появи отново след две седмици. От новото лекарство ли е?',
  ),
  advice: text(
    'That can happen with this one. Please stop taking it today and send me a picture.',
    'Das kann bei diesem vorkommen. Bitte nehmen Sie es ab heute nicht mehr und schicken Sie mir ein Bild.',
    'При него това се случва. Моля, спрете го още днес и ми изпратете снимка.',
  ),
  tellTitle: text('Tell us what it is about', 'Sagen Sie, worum es geht', 'Кажете ни за какво става дума'),
  tell: text(
    'A few questions lead you to the right specialist. You see the price before you send anything.',
    'Ein paar Fragen führen zur passenden Fachrichtung. Den Preis sehen Sie, bevor Sie etwas absenden.',
    'Няколко въпроса Ви отвеждат до подходящия специалист. Виждате цената, преди да изпратите каквото и да е.',
  ),
  talkTitle: text('Talk to your doctor', 'Sprechen Sie miteinander', 'Говорете с лекаря си'),
  talk: text(
    'Write whenever you like. When words are not enough, your doctor calls you by video.',
    'Schreiben Sie, wann Sie möchten. Wenn Worte nicht reichen, folgt ein Videoanruf.',
    'Пишете, когато Ви е удобно. Ако думите не стигат, лекарят Ви се обажда по видео.',
  ),
  keepTitle: text('Keep everything in one place', 'Alles an einem Ort', 'Всичко на едно място'),
  keep: text(
    'Advice, prescriptions and lab results stay in your record. Only you and your doctors can read it.',
    'Ratschläge, Rezepte und Laborwerte bleiben in Ihrer Akte. Lesen können sie nur Sie und Ihre Ärztinnen und Ärzte.',
    'Съветите, рецептите и изследванията остават в досието Ви. Само Вие и лекарите Ви можете да го четете.',
  ),
  someDoctors: text('Some of our doctors', 'Einige unserer Ärztinnen und Ärzte', 'Някои от нашите лекари'),
  anna: text('Dr. Anna Weber', 'Dr. Anna Weber', 'Д-р Анна Вебер'),
  annaField: text('Dermatology · Berlin', 'Dermatologie · Berlin', 'Дерматология · Берлин'),
  ivan: text('Dr. Ivan Petrov', 'Dr. Ivan Petrov', 'Д-р Иван Петров'),
  ivanField: text('Cardiology · Sofia', 'Kardiologie · Sofia', 'Кардиология · София'),
  maria: text('Dr. Maria Koleva', 'Dr. Maria Koleva', 'Д-р Мария Колева'),
  mariaField: text('Family medicine · Plovdiv', 'Allgemeinmedizin · Plowdiw', 'Обща медицина · Пловдив'),
  familyQuestion: text(
    'Can I ask for somebody in my family?',
    'Kann ich für jemanden aus meiner Familie fragen?',
    'Мога ли да питам за човек от семейството си?',
  ),
  familyAnswer: text(
    'Yes. Add a family member in your profile; their records stay apart from yours.',
    'Ja. Fügen Sie die Person in Ihrem Profil hinzu; ihre Akte bleibt von Ihrer getrennt.',
    'Да. Добавете го в профила си; досието му остава отделно от Вашето.',
  ),
  prepareQuestion: text(
    'I have an appointment. Can I prepare for it?',
    'Ich habe einen Termin. Kann ich mich vorbereiten?',
    'Имам записан час. Мога ли да се подготвя?',
  ),
  prepareAnswer: text(
    'Yes. Your clinic may have some questions for you:',
    'Ja. Vielleicht hat Ihre Klinik ein paar Fragen an Sie:',
    'Да. Клиниката може да има няколко въпроса към Вас:',
  ),
  prepareLink: text(
    'answer those of Linden Clinic',
    'zu den Fragen der Lindenklinik',
    'отговорете на тези на клиника „Липа“',
  ),
  recordsQuestion: text('Who can read my records?', 'Wer kann meine Akte lesen?', 'Кой може да чете досието ми?'),
  recordsAnswer: text(
    'You, and the doctors with whom you share them. You can end that at any time.',
    'Sie und alle, für die Sie sie freigeben. Das können Sie jederzeit beenden.',
    'Вие и лекарите, с които го споделяте. Можете да прекратите това по всяко време.',
  ),
  emergencyQuestion: text('What if it is an emergency?', 'Was tue ich im Notfall?', 'А ако е спешно?'),
  emergencyAnswer: text(
    "Please don't wait for an answer here. Call 112.",
    'Bitte warten Sie hier nicht auf eine Antwort. Rufen Sie 112 an.',
    'Моля, не чакайте отговор тук. Обадете се на 112.',
  ),
  emergencyCall: text('In an emergency call', 'Im Notfall:', 'При спешен случай:'),
};
