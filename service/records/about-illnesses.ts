import { type Text, text } from '../demo/texts';

/** HTML texts for patients about illnesses, by ICD-10-CM code. */
export const aboutIllnesses: Record<string, Text> = {
  'E03.9': text(
    '<p>The thyroid gland makes too little hormone, and the whole body works more slowly.</p><ul><li>One is tired, cold and puts on weight.</li><li>A tablet a day replaces what is missing.</li><li>A blood test shows once or twice a year whether the dose is still right.</li></ul>',
    '<p>Die Schilddrüse bildet zu wenig Hormon, und der ganze Körper arbeitet langsamer.</p><ul><li>Man ist müde, friert und nimmt zu.</li><li>Eine Tablette am Tag ersetzt, was fehlt.</li><li>Ein- oder zweimal im Jahr zeigt eine Blutprobe, ob die Dosis noch stimmt.</li></ul>',
    '<p>Щитовидната жлеза произвежда твърде малко хормон и целият организъм работи по-бавно.</p><ul><li>Появяват се умора, зиморничавост и наддаване на тегло.</li><li>Една таблетка на ден замества липсващия хормон.</li><li>Кръвно изследване веднъж или два пъти годишно показва дали дозата още е подходяща.</li></ul>',
  ),
  I10: text(
    '<p>High blood pressure rarely hurts, but over the years it harms heart, brain and kidneys.</p><p>Moving more, less salt and tablets bring it down. <b>Go on with the tablets even when the values are good:</b> they are good because of them.</p>',
    '<p>Hoher Blutdruck tut selten weh, schadet aber über die Jahre Herz, Gehirn und Nieren.</p><p>Mehr Bewegung, weniger Salz und Tabletten senken ihn. <b>Nehmen Sie die Tabletten auch dann weiter, wenn die Werte gut sind:</b> Sie sind es ihretwegen.</p>',
    '<p>Високото кръвно рядко боли, но с годините уврежда сърцето, мозъка и бъбреците.</p><p>Повече движение, по-малко сол и таблетки го понижават. <b>Продължавайте с таблетките и когато стойностите са добри:</b> добри са заради тях.</p>',
  ),
  'I21.9': text(
    '<p><b>Call 112 at once when the chest hurts or feels tight for more than a few minutes,</b> also when you aren’t sure. Don’t drive yourself.</p><p>A vessel of the heart is blocked. The sooner it is opened, the less of the heart is harmed. The pain can spread into an arm, the jaw or the back.</p>',
    '<p><b>Rufen Sie sofort die 112, wenn die Brust länger als einige Minuten schmerzt oder eng ist,</b> auch wenn Sie nicht sicher sind. Fahren Sie nicht selbst.</p><p>Ein Gefäß des Herzens ist verstopft. Je früher es geöffnet wird, desto weniger Schaden nimmt das Herz. Der Schmerz kann in einen Arm, den Kiefer oder den Rücken ausstrahlen.</p>',
    '<p><b>Обадете се веднага на 112, ако болката или стягането в гърдите продължи повече от няколко минути,</b> дори да не сте сигурни. Не шофирайте сами.</p><p>Запушен е кръвоносен съд на сърцето. Колкото по-рано се отпуши, толкова по-малко се уврежда сърцето. Болката може да се разпространи към ръката, челюстта или гърба.</p>',
  ),
  'J30.1': text(
    '<p>The nose takes pollen for a danger.</p><ul><li>Tablets and nose sprays help within hours or days.</li><li>See a doctor when breathing gets hard.</li></ul>',
    '<p>Die Nase hält Pollen für eine Gefahr.</p><ul><li>Tabletten und Nasensprays helfen nach Stunden oder Tagen.</li><li>Gehen Sie zum Arzt, wenn das Atmen schwerfällt.</li></ul>',
    '<p>Носът приема полена за опасност.</p><ul><li>Таблетките и спрейовете за нос помагат след часове или дни.</li><li>Потърсете лекар, ако дишате трудно.</li></ul>',
  ),
  'J11.1': text(
    '<p>Flu begins suddenly, with fever, cough and aching limbs. Most people are well again after one to two weeks.</p><p>Call 112 with shortness of breath, chest pain, confusion or a stiff neck.</p>',
    '<p>Die Grippe beginnt plötzlich, mit Fieber, Husten und Gliederschmerzen. Die meisten sind nach ein bis zwei Wochen wieder gesund.</p><p>Rufen Sie bei Atemnot, Schmerzen in der Brust, Verwirrtheit oder steifem Nacken die 112.</p>',
    '<p>Грипът започва внезапно, с висока температура, кашлица и болки в мускулите. Повечето хора оздравяват след една до две седмици.</p><p>При задух, болка в гърдите, обърканост или схванат врат се обадете на 112.</p>',
  ),
  'M25.569': text(
    '<p>After a strain the knee needs rest for some days, then gentle movement.</p><p>See a doctor when it can’t carry you, is hot and red, or doesn’t get better within a few weeks.</p>',
    '<p>Nach einer Überlastung braucht das Knie einige Tage Ruhe, dann sanfte Bewegung.</p><p>Gehen Sie zum Arzt, wenn es Sie nicht trägt, heiß und rot ist oder nach einigen Wochen nicht besser wird.</p>',
    '<p>След претоварване коляното има нужда от няколко дни покой, а после от леки движения.</p><p>Потърсете лекар, ако не Ви държи, ако е топло и зачервено или ако не се подобри за няколко седмици.</p>',
  ),
  'D50.9': text(
    '<p>Without enough iron the body can’t make enough red blood cells. One tires easily and looks pale.</p><p>The doctor also looks for the reason: why the iron is missing. <b>With black stool call 112.</b></p>',
    '<p>Ohne genug Eisen kann der Körper nicht genug rote Blutkörperchen bilden. Man ermüdet leicht und ist blass.</p><p>Der Arzt sucht auch den Grund, warum das Eisen fehlt. <b>Rufen Sie bei schwarzem Stuhl die 112.</b></p>',
    '<p>Без достатъчно желязо организмът не може да произвежда достатъчно червени кръвни клетки. Човек се уморява лесно и е блед.</p><p>Лекарят търси и причината за недостига. <b>При черни изпражнения се обадете на 112.</b></p>',
  ),
  'E11.9': text(
    '<p>The body no longer makes good use of insulin, so there is too much sugar in the blood.</p><ul><li>Moving more and eating well help from the first day.</li><li>Tablets or insulin do the rest.</li><li>Eyes, feet and kidneys are looked at once a year.</li></ul>',
    '<p>Der Körper nutzt Insulin nicht mehr gut, und im Blut ist zu viel Zucker.</p><ul><li>Bewegung und gutes Essen helfen vom ersten Tag an.</li><li>Tabletten oder Insulin tun den Rest.</li><li>Augen, Füße und Nieren werden einmal im Jahr untersucht.</li></ul>',
    '<p>Организмът вече не използва добре инсулина и в кръвта има твърде много захар.</p><ul><li>Движението и здравословното хранене помагат от първия ден.</li><li>Таблетки или инсулин правят останалото.</li><li>Очите, стъпалата и бъбреците се преглеждат веднъж годишно.</li></ul>',
  ),
  'J20.9': text(
    '<p>The airways are inflamed, mostly after a cold. The cough can last three weeks.</p><p>Rest and plenty to drink are enough for most people. See a doctor with a high fever or when breathing gets hard.</p>',
    '<p>Die Atemwege sind entzündet, meist nach einer Erkältung. Der Husten kann drei Wochen dauern.</p><p>Den meisten genügen Ruhe und viel Trinken. Gehen Sie bei hohem Fieber oder Atemnot zum Arzt.</p>',
    '<p>Дихателните пътища са възпалени, най-често след настинка. Кашлицата може да продължи три седмици.</p><p>За повечето хора са достатъчни почивка и много течности. Потърсете лекар при висока температура или затруднено дишане.</p>',
  ),
  'J18.9': text(
    '<p>Part of the lung is inflamed. A doctor should look at it the same day.</p><p>With antibiotics most people feel better after two or three days.</p>',
    '<p>Ein Teil der Lunge ist entzündet. Ein Arzt sollte sich das noch am selben Tag ansehen.</p><p>Mit Antibiotika geht es den meisten nach zwei, drei Tagen besser.</p>',
    '<p>Част от белия дроб е възпалена. Лекар трябва да Ви прегледа още същия ден.</p><p>С антибиотици повечето хора се чувстват по-добре след два-три дни.</p>',
  ),
  'J03.90': text(
    '<p>The tonsils are swollen and red, and swallowing hurts.</p><p>It mostly passes within a week. See a doctor when you can hardly drink, or when the fever lasts longer than three days.</p>',
    '<p>Die Mandeln sind geschwollen und rot, und das Schlucken tut weh.</p><p>Meist vergeht das in einer Woche. Gehen Sie zum Arzt, wenn Sie kaum trinken können oder das Fieber länger als drei Tage dauert.</p>',
    '<p>Сливиците са подути и зачервени, а преглъщането боли.</p><p>Обикновено минава за седмица. Потърсете лекар, ако почти не можете да пиете или температурата продължи повече от три дни.</p>',
  ),
  'J45.909': text(
    '<p>The airways are sensitive and narrow now and then, so that breathing whistles.</p><p>Sprays widen them within minutes, and others prevent the next attack. <b>Call 112 when a spray doesn’t help.</b></p>',
    '<p>Die Atemwege sind empfindlich und werden manchmal eng, dann pfeift der Atem.</p><p>Sprays weiten sie in Minuten, andere beugen dem nächsten Anfall vor. <b>Rufen Sie 112, wenn das Spray nicht hilft.</b></p>',
    '<p>Дихателните пътища са чувствителни и понякога се стесняват, тогава дишането свири.</p><p>Едни спрейове ги разширяват за минути, други предпазват от следващия пристъп. <b>Обадете се на 112, ако спреят не помага.</b></p>',
  ),
  'G43.909': text(
    '<p>Strong headaches, often on one side, for hours or days. Light and noise are hard to bear.</p><ul><li>A dark room and an early tablet help.</li><li>A diary shows what brings the attacks on.</li></ul><p><b>Call 112 when the headache is sudden and the worst ever, or comes with fever and a stiff neck.</b></p>',
    '<p>Starke Kopfschmerzen, oft auf einer Seite, über Stunden oder Tage. Licht und Lärm sind schwer zu ertragen.</p><ul><li>Ein dunkler Raum und eine frühe Tablette helfen.</li><li>Ein Tagebuch zeigt, was die Anfälle auslöst.</li></ul><p><b>Rufen Sie 112, wenn der Kopfschmerz plötzlich kommt und so stark ist wie nie, oder bei Fieber und steifem Nacken.</b></p>',
    '<p>Силно главоболие, често от едната страна, с часове или дни. Светлината и шумът са трудни за понасяне.</p><ul><li>Помагат тъмна стая и навременна таблетка.</li><li>Дневникът показва какво предизвиква пристъпите.</li></ul><p><b>Обадете се на 112, ако главоболието е внезапно и по-силно от всякога или идва с температура и схванат врат.</b></p>',
  ),
  'K29.70': text(
    '<p>The lining of the stomach is irritated: by tablets, alcohol, stress or a germ.</p><p>Small meals help, and tablets against the acid. See a doctor when it lasts longer than two weeks. <b>Call 112 with black stool or when you vomit blood.</b></p>',
    '<p>Die Magenschleimhaut ist gereizt: durch Tabletten, Alkohol, Stress oder einen Keim.</p><p>Kleine Mahlzeiten helfen, und Tabletten gegen die Säure. Gehen Sie zum Arzt, wenn es länger als zwei Wochen dauert. <b>Rufen Sie 112 bei schwarzem Stuhl oder wenn Sie Blut erbrechen.</b></p>',
    '<p>Лигавицата на стомаха е раздразнена: от таблетки, алкохол, стрес или бактерия.</p><p>Помагат малки порции и таблетки против киселини. Потърсете лекар, ако продължи повече от две седмици. <b>Обадете се на 112 при черни изпражнения или ако повръщате кръв.</b></p>',
  ),
  'A08.4': text(
    '<p>A virus upsets stomach and bowels for a day or two.</p><p>Drinking is what matters, in small sips. Children and old people who drink too little should see a doctor soon.</p>',
    '<p>Ein Virus verstimmt Magen und Darm für ein, zwei Tage.</p><p>Wichtig ist das Trinken, in kleinen Schlucken. Kinder und alte Menschen, die zu wenig trinken, sollten bald zum Arzt.</p>',
    '<p>Вирус разстройва стомаха и червата за ден-два.</p><p>Важно е да се пие, на малки глътки. Деца и възрастни хора, които пият твърде малко, трябва скоро да отидат на лекар.</p>',
  ),
  'N39.0': text(
    '<p>Germs have reached the bladder: it burns, and one has to go often.</p><p>Drink a lot. See a doctor with fever, pain in the back or during pregnancy.</p>',
    '<p>Keime sind in die Blase gelangt: Es brennt, und man muss oft.</p><p>Trinken Sie viel. Gehen Sie bei Fieber, Schmerzen im Rücken oder in der Schwangerschaft zum Arzt.</p>',
    '<p>Бактерии са стигнали до пикочния мехур: пари и се ходи често.</p><p>Пийте много течности. Потърсете лекар при температура, болка в кръста или бременност.</p>',
  ),
  'M54.50': text(
    '<p>Nearly everybody has it once. It mostly comes from the muscles and passes within some weeks.</p><p>Keep moving. See a doctor when a leg gets numb or weak, and at once when you can’t pass water any more.</p>',
    '<p>Fast jeder hat das einmal. Meist kommt es von den Muskeln und vergeht in einigen Wochen.</p><p>Bleiben Sie in Bewegung. Gehen Sie zum Arzt, wenn ein Bein taub oder schwach wird, und sofort, wenn Sie kein Wasser mehr lassen können.</p>',
    '<p>Почти всеки го е имал. Обикновено идва от мускулите и минава за няколко седмици.</p><p>Движете се. Потърсете лекар, ако кракът изтръпва или отслабва, и веднага, ако не можете да уринирате.</p>',
  ),
  'B02.9': text(
    '<p>The chickenpox virus wakes up in a nerve: a rash on one side of the body that burns.</p><p>Tablets help best within the first three days, so see a doctor soon.</p>',
    '<p>Das Windpocken-Virus erwacht in einem Nerv: ein Ausschlag auf einer Körperseite, der brennt.</p><p>Tabletten helfen in den ersten drei Tagen am besten. Gehen Sie deshalb bald zum Arzt.</p>',
    '<p>Вирусът на варицелата се събужда в нерв: обрив от едната страна на тялото, който пари.</p><p>Таблетките помагат най-добре през първите три дни, затова скоро отидете на лекар.</p>',
  ),
};
