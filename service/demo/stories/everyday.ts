import { type Text, text } from '../texts';

/** Conversations with a family doctor. The patient writes the first message, then both take turns. */
export const everydayTalks: Text[][] = [
  [
    text(
      'Hello, this week it was {pressure} on average.',
      'Guten Tag, diese Woche waren es im Schnitt {pressure}.',
      'Здравейте, тази седмица беше средно {pressure}.',
    ),
    text(
      'Thank you. That is fine for your age.',
      'Danke. Das ist für Ihr Alter in Ordnung.',
      'Благодаря. За Вашата възраст е добре.',
    ),
    text('Should I go on measuring?', 'Soll ich weiter messen?', 'Да продължа ли да меря?'),
    text('Once a month is enough.', 'Einmal im Monat genügt.', 'Веднъж месечно е достатъчно.'),
  ],
  [
    text(
      'I have had a cold for {days} days, with {temperature} °C in the evening.',
      'Ich bin seit {days} Tagen erkältet, abends mit {temperature} °C.',
      'От {days} дни съм настинала, вечер с {temperature} °C.',
    ),
    text(
      'Do you cough, and does it hurt to breathe?',
      'Husten Sie, und tut das Atmen weh?',
      'Кашляте ли и боли ли при дишане?',
    ),
    text('A little cough, no pain.', 'Ein wenig Husten, keine Schmerzen.', 'Малко кашлям, не боли.'),
    text(
      'Then rest, tea and patience. Write to me if it isn’t better in three days.',
      'Dann Ruhe, Tee und Geduld. Schreiben Sie mir, wenn es in drei Tagen nicht besser ist.',
      'Тогава почивка, чай и търпение. Пишете ми, ако до три дни не е по-добре.',
    ),
    text('I will. Thank you!', 'Das mache ich. Danke!', 'Добре. Благодаря!'),
  ],
  [
    text(
      'My mother forgets to drink. Is that dangerous?',
      'Meine Mutter vergisst zu trinken. Ist das gefährlich?',
      'Майка ми забравя да пие вода. Опасно ли е?',
    ),
    text(
      'It can be. Put a full jug on the table in the morning; in the evening it should be empty.',
      'Das kann es sein. Stellen Sie morgens einen vollen Krug auf den Tisch; abends soll er leer sein.',
      'Може да бъде. Сутрин слагайте пълна кана на масата; вечерта трябва да е празна.',
    ),
    text('A good idea.', 'Gute Idee.', 'Добра идея.'),
  ],
  [
    text(
      'Can I have my blood taken at your practice this month?',
      'Kann ich mir diesen Monat bei Ihnen Blut abnehmen lassen?',
      'Може ли този месец да ми вземете кръв при Вас?',
    ),
    text(
      'Yes, from Monday to Thursday between 8 and 11, without an appointment.',
      'Ja, Montag bis Donnerstag zwischen 8 und 11 Uhr, ohne Termin.',
      'Да, от понеделник до четвъртък между 8 и 11 часа, без записан час.',
    ),
    text('I will come on Tuesday.', 'Ich komme am Dienstag.', 'Ще дойда във вторник.'),
    text('See you then.', 'Bis dann.', 'До тогава.'),
  ],
  [
    text(
      'I have slept badly for {days} nights.',
      'Seit {days} Nächten schlafe ich schlecht.',
      'От {days} нощи спя лошо.',
    ),
    text(
      'Is something worrying you, or do you wake up without a reason?',
      'Beschäftigt Sie etwas, oder wachen Sie ohne Grund auf?',
      'Тревожи ли Ви нещо, или се будите без причина?',
    ),
    text('It is the work, I think.', 'Es ist wohl die Arbeit.', 'Мисля, че е от работата.'),
    text(
      'Try an hour without the phone before you go to bed, and a short walk.',
      'Versuchen Sie es vor dem Schlafengehen mit einer Stunde ohne Telefon und einem kurzen Spaziergang.',
      'Опитайте един час без телефон преди лягане и кратка разходка.',
    ),
    text('And if that doesn’t help?', 'Und wenn das nicht hilft?', 'А ако не помогне?'),
    text('Then we will talk next week.', 'Dann sprechen wir nächste Woche.', 'Тогава ще поговорим другата седмица.'),
  ],
  [
    text('Are my blood test results there?', 'Sind meine Blutwerte schon da?', 'Готови ли са кръвните ми изследвания?'),
    text(
      'They came this morning. All values are fine, only vitamin D is a little low.',
      'Sie kamen heute früh. Alles ist in Ordnung, nur Vitamin D ist etwas niedrig.',
      'Дойдоха тази сутрин. Всичко е наред, само витамин D е малко нисък.',
    ),
    text('What can I do about it?', 'Was kann ich tun?', 'Какво мога да направя?'),
    text(
      'Fish twice a week, and a vitamin D tablet each morning.',
      'Zweimal in der Woche Fisch, und morgens eine Tablette Vitamin D.',
      'Риба два пъти седмично и сутрин по една таблетка витамин D.',
    ),
  ],
  [
    text(
      'My back has hurt since I carried the shopping up.',
      'Seit ich den Einkauf hochgetragen habe, tut mir der Rücken weh.',
      'Откакто качих покупките, ме боли гърбът.',
    ),
    text('Does it go down into the leg?', 'Zieht es bis ins Bein?', 'Слиза ли болката към крака?'),
    text('No, it stays above the hip.', 'Nein, es bleibt über der Hüfte.', 'Не, остава над таза.'),
    text(
      'Warmth and careful movement, no bed rest. In {days} days it should be gone.',
      'Wärme und vorsichtige Bewegung, keine Bettruhe. In {days} Tagen sollte es vorbei sein.',
      'Топлина и внимателно движение, без лежане. До {days} дни би трябвало да мине.',
    ),
    text('It is better already.', 'Es ist schon besser.', 'Вече е по-добре.'),
  ],
  [
    text(
      'I forgot my vitamin D this morning. Should I take two tomorrow?',
      'Ich habe heute früh das Vitamin D vergessen. Soll ich morgen zwei nehmen?',
      'Сутринта забравих витамин D. Утре две ли да взема?',
    ),
    text(
      'No, never two. Just go on as usual.',
      'Nein, nie zwei. Einfach weiter wie immer.',
      'Не, никога две. Просто продължете както обикновено.',
    ),
  ],
  [
    text(
      'We are flying to Madeira for {days} days. Do I need anything?',
      'Wir fliegen für {days} Tage nach Madeira. Brauche ich etwas?',
      'Летим до Мадейра за {days} дни. Трябва ли ми нещо?',
    ),
    text(
      'Your tablets in the hand luggage, sun cream, and something against an upset stomach.',
      'Ihre Tabletten ins Handgepäck, Sonnencreme und etwas gegen Magenverstimmung.',
      'Таблетките в ръчния багаж, слънцезащитен крем и нещо за стомах.',
    ),
    text('And for the ears?', 'Und für die Ohren?', 'А за ушите?'),
    text('Chewing gum is enough.', 'Kaugummi genügt.', 'Дъвка е достатъчна.'),
    text(
      'Thank you. I will send you a postcard.',
      'Danke. Ich schicke Ihnen eine Karte.',
      'Благодаря. Ще Ви пратя картичка.',
    ),
  ],
  [
    text(
      'Since yesterday I have had a red spot under my watch.',
      'Seit gestern habe ich unter der Uhr einen roten Fleck.',
      'От вчера имам червено петно под часовника.',
    ),
    text(
      'Leave the watch off, and draw a line around the spot. If it grows past it, send me a picture.',
      'Lassen Sie die Uhr weg, und zeichnen Sie eine Linie um die Stelle. Wächst sie darüber hinaus, schicken Sie mir ein Bild.',
      'Махнете часовника и очертайте мястото с линия. Ако я премине, изпратете ми снимка.',
    ),
    text('How long must I watch it?', 'Wie lange muss ich darauf achten?', 'Колко време да следя?'),
    text('Two weeks.', 'Zwei Wochen.', 'Две седмици.'),
  ],
  [
    text(
      'I have lost two kilos with the walks.',
      'Mit den Spaziergängen habe ich zwei Kilo abgenommen.',
      'С разходките свалих два килограма.',
    ),
    text(
      'Congratulations! Your heart will thank you.',
      'Herzlichen Glückwunsch! Ihr Herz wird es Ihnen danken.',
      'Поздравления! Сърцето Ви ще е благодарно.',
    ),
  ],
];
