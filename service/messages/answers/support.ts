import { type Text, text } from '../../demo/texts';
import { about, type Topic } from './topic';

/** What Vemora's own people answer. They are no doctors, and say so. */
export const ofSupport: Topic[] = [
  about(
    text('cancel|subscri|unsubscribe', 'künd|abonn|abo(?!\\p{L})', 'абонамент|прекрат|отмен'),
    text(
      'You can end a subscription at any time: open the doctor’s page and choose the subscription there. What is paid for stays yours until its last day.',
      'Ein Abonnement können Sie jederzeit beenden: Öffnen Sie die Seite der Ärztin oder des Arztes und wählen Sie dort das Abonnement. Was bezahlt ist, gilt bis zum letzten Tag.',
      'Можете да прекратите абонамент по всяко време: отворете страницата на лекаря и изберете абонамента там. Платеното важи до последния ден.',
    ),
  ),
  about(
    text(
      'order|dont know where|cant find|bill(?!\\p{L})|invoice|receipt|refund|charged|paid|pay(?!\\p{L})|payment|money|price|cost',
      'bestell|finde\\p{L}* [^.!?]*nicht|rechnung|quittung|erstatt|abgebucht|bezahl|zahlung|geld|preis|kost',
      'поръчк|не намирам|не знам къде|сметка|фактура|разписка|възстанов|плат|плащ|пари(?!\\p{L})|цена|струва',
    ),
    text(
      'The number of a payment stands in the mail that came with it, and on its card in the conversation. Tell me the day and the amount if you can’t find it, and I will look for it.',
      'Die Nummer einer Zahlung steht in der E-Mail dazu und auf ihrer Karte im Gespräch. Wenn Sie sie nicht finden, nennen Sie mir Tag und Betrag, dann suche ich sie.',
      'Номерът на плащането е в имейла за него и на картата му в разговора. Ако не го намирате, кажете ми деня и сумата и ще го потърся.',
    ),
  ),
  about(
    text(
      'my records|see my|share my|family member',
      'meine akte|akte (an)?sehen|teilen|familienmitglied|freigeb',
      'досието ми|сподел|член на семейството',
    ),
    text(
      'Nobody sees your records unless you share them. Under “Profile”, “Family”, you can invite somebody and choose what they may see.',
      'Niemand sieht Ihre Akte, solange Sie sie nicht teilen. Unter „Profil“, „Familie“ können Sie jemanden einladen und wählen, was er oder sie sehen darf.',
      'Никой не вижда досието Ви, докато не го споделите. В „Профил“, „Семейство“ можете да поканите някого и да изберете какво да вижда.',
    ),
  ),
  about(
    text(
      'password|sign in|log ?in|code|account|email',
      'passwort|anmeld|einlogg|code|konto|e-mail',
      'парола|вход|вляза|код|акаунт|профил|имейл',
    ),
    text(
      'You find that under “Profile”, “Settings”. If you can’t sign in, press “Forgot password” on the first page. What does it say when you try?',
      'Das finden Sie unter „Profil“, „Einstellungen“. Wenn die Anmeldung nicht klappt, drücken Sie auf der ersten Seite auf „Passwort vergessen“. Was steht da, wenn Sie es versuchen?',
      'Това е в „Профил“, „Настройки“. Ако не можете да влезете, натиснете „Забравена парола“ на първата страница. Какво пише, когато опитате?',
    ),
  ),
  about(text('(thank|thx)', 'dank', '(благодар|мерси)'), text('You are welcome.', 'Gern geschehen.', 'Моля.')),
];

/** To all else. */
export const fromSupport: Text[] = [
  text(
    'Thank you, I will look into that and write to you here today. I am no doctor: if somebody is unwell, write to yours, or call 112 when it can’t wait.',
    'Danke, ich gehe dem nach und schreibe Ihnen heute noch hier. Ich bin kein Arzt: Wenn es jemandem schlecht geht, schreiben Sie Ihrer Ärztin oder Ihrem Arzt, oder rufen Sie die 112 an, wenn es nicht warten kann.',
    'Благодаря, ще проверя и ще Ви пиша тук още днес. Не съм лекар: ако някой е зле, пишете на своя лекар или се обадете на 112, ако не може да чака.',
  ),
  text(
    'I have passed that on to a colleague. Is there anything else about the application that I can help with? For your health your doctors are there, and 112 when it can’t wait.',
    'Das habe ich weitergegeben. Kann ich sonst noch bei der Anwendung helfen? Für Ihre Gesundheit sind Ihre Ärzte da, und die 112, wenn es nicht warten kann.',
    'Предадох това на колега. Мога ли да помогна с още нещо в приложението? За здравето Ви са Вашите лекари и 112, когато не може да чака.',
  ),
];
