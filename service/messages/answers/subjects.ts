/*
 * Holds the medical and practical subjects, each with lines that follow on from one another: the
 * first often asks something, and an answer to it brings the next. answersTo takes the first
 * subject that fits and a line not said lately; if none is left, it moves on to courtesies and
 * general lines. So order matters: “fever and a cough” is answered as fever, and prices come
 * before bills. Lines with 112 in their English text get no added caution. Lookarounds keep out
 * “no pain” or a “hospital letter”.
 */
import { text } from '../../demo/texts';
import { medicineNamed } from '../../records/medicines';
import { about, type Topic } from './topic';

/** What patients write about, and what a doctor asks then. The first that fits is answered. */
export const subjects: Topic[] = [
  about(
    text(
      'robot|chatbot|bot(?!\\p{L})|ai(?!\\p{L})|computer|real (doctor|person|human)|are you real',
      'roboter|chatbot|bot(?!\\p{L})|ki(?!\\p{L})|computer|echte (ärztin|person)|echter (arzt|mensch)|sind sie echt',
      'робот|бот(?!\\p{L})|компютър|изкуствен|истински|истинска',
    ),
    text(
      'This is a demonstration: what I write was prepared beforehand. In your own service it is your doctors who answer here.',
      'Das ist eine Vorführung: Was ich schreibe, wurde vorbereitet. In Ihrem eigenen Dienst antworten hier Ihre Ärztinnen und Ärzte.',
      'Това е демонстрация: написаното от мен е подготвено предварително. Във Вашата услуга тук отговарят Вашите лекари.',
    ),
  ),
  about(
    text(
      '(to (the )?|in )(hospital|emergency room)(?! (letter|report))|ambulance|appendi',
      'ins krankenhaus|in die (klinik|notaufnahme)|notarzt|krankenwagen|blinddarm',
      '(в|до|към) (болница|спешното)|линейка|апандисит',
    ),
    text(
      'If you are in doubt, go at once, or call 112: better once too often. How are things now?',
      'Im Zweifel gehen Sie gleich, oder rufen Sie die 112 an: lieber einmal zu oft. Wie ist es jetzt?',
      'Ако се съмнявате, идете веднага или се обадете на 112: по-добре веднъж повече. Как е сега?',
    ),
    text(
      'Write to me what they say there. I am here.',
      'Schreiben Sie mir, was man dort sagt. Ich bin da.',
      'Пишете ми какво казват там. Тук съм.',
    ),
  ),
  about(
    text(
      'sick note|certificate|doctors note',
      'krankschreib|krankmeld|attest|bescheinigung',
      'болничен лист|болничен|бележка|удостоверение',
    ),
    text(
      'For that I have to see you, if only by video. Write “call”, and I will ring you, or “appointment” for a time.',
      'Dafür muss ich Sie sehen, und sei es per Video. Schreiben Sie „Anruf“, dann rufe ich an, oder „Termin“ für eine Zeit.',
      'За това трябва да Ви видя, поне по видео. Напишете „обадете се“ и ще Ви звънна, или „запишете час“.',
    ),
  ),
  about(
    text(
      'how much (is|does|do|would)|costs?(?!\\p{L})|price|subscri',
      'was kostet|kostet|kosten|preis|abonn',
      'колко струва|цена|цени|абонамент',
    ),
    text(
      'My prices stand on my page: press my name above our conversation.',
      'Meine Preise stehen auf meiner Seite: Drücken Sie über unserem Gespräch auf meinen Namen.',
      'Цените ми са на моята страница: натиснете името ми над разговора.',
    ),
  ),
  about(
    text(
      'bill(?!\\p{L})|invoice|receipt|insurance|refund|charged|paid|pay(?!\\p{L})|payment|money',
      'rechnung|quittung|versicherung|krankenkasse|erstatt|abgebucht|bezahl|zahlung|geld',
      'сметка|фактура|разписка|застрахов|осигур|здравната каса|възстанов|плат|плащ|пари(?!\\p{L})',
    ),
    text(
      'Our office looks after that, and I pass your message on. Which day and which amount is it about?',
      'Darum kümmert sich unser Büro, ich gebe Ihre Nachricht weiter. Um welchen Tag und welchen Betrag geht es?',
      'За това се грижи нашата администрация, ще им предам съобщението Ви. За кой ден и каква сума става дума?',
    ),
    text(
      'Thank you, I pass that on, too. The office will write to you here.',
      'Danke, auch das gebe ich weiter. Das Büro schreibt Ihnen hier.',
      'Благодаря, предавам и това. Администрацията ще Ви пише тук.',
    ),
  ),
  about(
    text(
      'appointment|reschedul|cancel|free time|slot|opening hours|visit',
      'termin|verschieb|absag|sprechstunde|öffnungszeit|vorbeikommen',
      'записан|записв|отмен|премест|свободен час|свободни час|друг час|часа ми|часът ми|приемно време|посещение',
    ),
    text(
      'Your appointments stand under “Appointments”, where you can also move or cancel them; free times are under “Book”. Is there anything that I should prepare?',
      'Ihre Termine stehen unter „Termine“, dort können Sie sie auch verschieben oder absagen; freie Zeiten sind unter „Buchen“. Soll ich etwas vorbereiten?',
      'Часовете Ви са в „Часове“, там можете и да ги преместите или откажете; свободните са в „Нов час“. Да подготвя ли нещо?',
    ),
    text(
      'All right, I will have that in mind when we see each other.',
      'Gut, das habe ich im Kopf, wenn wir uns sehen.',
      'Добре, ще го имам предвид, когато се видим.',
    ),
  ),
  {
    // Stands above the subject of medicines in general, so that a medicine given by name gets this
    // answer and isn't asked “Which one is it about?”. The search stops here even if the line was
    // said lately: a second message naming a medicine then gets no line from the wider subject
    // below, but goes on to courtesies and the general lines. As the line doesn't name 112,
    // answersTo adds a caution to it when the patient's words are not harmless.
    fits: ({ message = '' }) => medicineNamed(message),
    lines: [
      text(
        'Because of that medicine I will look at the record and write to you today. Until then, please nothing new and nothing twice.',
        'Wegen dieses Medikaments sehe ich in die Akte und schreibe Ihnen heute noch. Bis dahin bitte nichts Neues und nichts doppelt nehmen.',
        'Заради това лекарство ще погледна досието и ще Ви пиша още днес. Дотогава, моля, нищо ново и нищо двойно.',
      ),
    ],
  },
  about(
    text(
      '(?<!no )(tablet|pill|medic)|dose|dosage|drug|antibiotic|side effect',
      '(?<!keine )(\\p{L}*tablette|pille|medikament)|arznei|dosis|antibioti|nebenwirkung',
      'таблетк|хапче|лекарств|медикамент|доза|антибиоти|странич',
    ),
    text(
      'With medicines I would rather look at your record than answer from memory. Which one is it about, and since when is it taken? If it was too much: 112 at once.',
      'Bei Medikamenten sehe ich lieber in Ihre Akte, als aus dem Gedächtnis zu antworten. Um welches geht es, und seit wann? Wenn es zu viel war: sofort die 112.',
      'За лекарства предпочитам да погледна досието Ви, вместо да отговоря по памет. За кое става дума и откога? Ако е взето твърде много: веднага 112.',
    ),
    text(
      'Thank you. I compare that with your record and write to you today. If you feel worse until then, write “call”, and I will ring you.',
      'Danke. Ich vergleiche das mit Ihrer Akte und schreibe Ihnen heute noch. Geht es bis dahin schlechter, schreiben Sie „Anruf“, dann rufe ich an.',
      'Благодаря. Ще го сравня с досието Ви и ще Ви пиша още днес. Ако дотогава стане по-зле, напишете „обадете се“ и ще Ви звънна.',
    ),
  ),
  about(
    text('result|lab |labs|blood test', 'ergebnis|befund|laborwert|blutwert', 'резултат|изследван'),
    text(
      'I will go through the results again and write to you today. Is there one that worries you?',
      'Ich gehe die Ergebnisse noch einmal durch und schreibe Ihnen heute. Macht Ihnen eines davon Sorgen?',
      'Ще прегледам резултатите отново и ще Ви пиша днес. Тревожи ли Ви някой от тях?',
    ),
    text(
      'Thank you, then I know where to begin.',
      'Danke, dann weiß ich, womit ich anfange.',
      'Благодаря, значи знам откъде да започна.',
    ),
  ),
  about(
    text('fever|temperature', 'fieber|temperatur', 'температура|треска'),
    text(
      'With a fever, rest and plenty to drink come first. With a stiff neck, spots on the skin, confusion or trouble breathing: 112. Has anything changed since yesterday?',
      'Bei Fieber gehen Ruhe und viel Trinken vor. Bei steifem Nacken, Flecken auf der Haut, Verwirrung oder Atemnot: 112. Hat sich seit gestern etwas verändert?',
      'При температура най-важни са почивката и много течности. При схванат врат, петна по кожата, обърканост или задух: 112. Промени ли се нещо от вчера?',
    ),
    text(
      'Thank you. With a fever I would rather see for myself today: write “call”, and I will ring you.',
      'Danke. Bei Fieber mache ich mir lieber heute noch selbst ein Bild: Schreiben Sie „Anruf“, dann rufe ich an.',
      'Благодаря. При температура предпочитам да видя сама картината още днес: напишете „обадете се“ и ще Ви звънна.',
    ),
  ),
  about(
    text('blood pressure', 'blutdruck', 'кръвно|налягане'),
    text(
      'Please go on measuring in the morning, sitting, after five quiet minutes. How do you feel at the moment?',
      'Bitte messen Sie weiter morgens, im Sitzen und nach fünf ruhigen Minuten. Wie geht es Ihnen im Moment?',
      'Моля, продължавайте да мерите сутрин, в седнало положение, след пет спокойни минути. Как се чувствате в момента?',
    ),
    text(
      'Thank you. I will look at the values of the last weeks and write to you today.',
      'Danke. Ich sehe mir die Werte der letzten Wochen an und schreibe Ihnen heute noch.',
      'Благодаря. Ще погледна стойностите от последните седмици и ще Ви пиша още днес.',
    ),
  ),
  about(
    text(
      '(?<!(no|any) )(heart|pain|hurt|\\p{L}*aches?(?!\\p{L}))|sore|dizz|nausea|vomit|sick(?!\\p{L})|cough|rash|itch|swell|swollen|cramp|bleed|numb(?!er)|tingl|diarrh|tired(?! of)|sleep|shak|trembl|worse',
      'herz(?!lich)|(?<!keine )\\p{L}*schmerz|stech|sticht|weh(?!\\p{L})|schwindl|schwindel|übel|übergeben|erbrochen|husten|hustet|ausschlag|juck|schwell|geschwollen|krampf|krämpf|blutet|taub|kribbel|durchfall|müde|schlafe|zitter|schlimmer',
      'сърце|(?<!(няма|нямам|без|не ме) )бол(и|ка|ки|ят|ел)(?!\\p{L})|\\p{L}*болие|вие ми се|замая|световърт|гади|повръща|повърна|кашл|обрив|сърб|подут|подува|схващ|кърви|изтръп|диария|умор|спя(?!\\p{L})|трепер|по-зле',
    ),
    text(
      'I am sorry to hear that. If it came suddenly, is very strong or gets worse quickly, call 112. Otherwise: how strong is it from 1 to 10, and since when?',
      'Das tut mir leid. Kam es plötzlich, ist es sehr stark oder wird es schnell schlimmer, rufen Sie die 112 an. Sonst: Wie stark ist es von 1 bis 10, und seit wann?',
      'Съжалявам да го чуя. Ако дойде внезапно, много е силно или бързо се влошава, обадете се на 112. Иначе: колко силно е от 1 до 10 и откога?',
    ),
    text(
      'Thank you. Does anything make it better or worse, such as rest, movement or a meal?',
      'Danke. Wird es durch etwas besser oder schlimmer, etwa durch Ruhe, Bewegung oder Essen?',
      'Благодаря. Има ли нещо, от което става по-добре или по-зле, например почивка, движение или храна?',
    ),
    text(
      'Now I have a better idea of it. I would like to see you: write “call” to talk at once, or “appointment” for a time.',
      'Jetzt kann ich es mir besser vorstellen. Ich möchte Sie sehen: Schreiben Sie „Anruf“, wenn wir gleich sprechen sollen, oder „Termin“ für eine Zeit.',
      'Сега имам по-ясна представа. Искам да Ви видя: напишете „обадете се“, за да говорим веднага, или „запишете час“.',
    ),
  ),
];
