import { type Text, text } from '../demo/texts';

/** What patients read about an illness, with a little markup, by its ICD-10-CM code. */
export const aboutIllnesses: Record<string, Text> = {
  'E03.9': text(
    '<p>The thyroid gland makes too little hormone, and the whole body works more slowly.</p><ul><li>One is tired, cold and puts on weight.</li><li>A tablet a day replaces what is missing.</li><li>A blood test shows once or twice a year whether the dose is still right.</li></ul>',
    '<p>Die Schilddrüse bildet zu wenig Hormon, und der ganze Körper arbeitet langsamer.</p><ul><li>Man ist müde, friert und nimmt zu.</li><li>Eine Tablette am Tag ersetzt, was fehlt.</li><li>Ein- oder zweimal im Jahr zeigt eine Blutprobe, ob die Dosis noch stimmt.</li></ul>',
    '<p>Щитовидната жлеза произвежда твърде малко хормон и целият организъм работи по-бавно.</p><ul><li>Появяват се умора, зиморничавост и наддаване на тегло.</li><li>Една таблетка на ден замества липсващия хормон.</li><li>Кръвно изследване веднъж или два пъти годишно показва дали дозата още е подходяща.</li></ul>',
  ),
  I10: text(
    '<p>High blood pressure rarely hurts, but over the years it harms heart, brain and kidneys.</p><p>Moving more, less salt and tablets bring it down. <b>Go on with the tablets when the values are good:</b> they are good because of them.</p>',
    '<p>Hoher Blutdruck tut selten weh, schadet aber über die Jahre Herz, Gehirn und Nieren.</p><p>Mehr Bewegung, weniger Salz und Tabletten senken ihn. <b>Nehmen Sie die Tabletten weiter, wenn die Werte gut sind:</b> Sie sind es ihretwegen.</p>',
    '<p>Високото кръвно рядко боли, но с годините уврежда сърцето, мозъка и бъбреците.</p><p>Повече движение, по-малко сол и таблетки го понижават. <b>Продължавайте с таблетките и когато стойностите са добри:</b> добри са заради тях.</p>',
  ),
  'J30.1': text(
    '<p>The nose takes pollen for a danger.</p><ul><li>Tablets and nose sprays help within hours or days.</li><li>See a doctor when breathing gets hard.</li></ul>',
    '<p>Die Nase hält Pollen für eine Gefahr.</p><ul><li>Tabletten und Nasensprays helfen nach Stunden oder Tagen.</li><li>Gehen Sie zum Arzt, wenn das Atmen schwerfällt.</li></ul>',
    '<p>Носът приема полена за опасност.</p><ul><li>Таблетките и спрейовете за нос помагат след часове или дни.</li><li>Потърсете лекар, ако дишате трудно.</li></ul>',
  ),
  'J11.1': text(
    '<p>Flu begins suddenly, with fever, cough and aching limbs. Most people are well again after one to two weeks.</p><p>See a doctor at once with shortness of breath, chest pain or confusion.</p>',
    '<p>Die Grippe beginnt plötzlich, mit Fieber, Husten und Gliederschmerzen. Die meisten sind nach ein bis zwei Wochen wieder gesund.</p><p>Gehen Sie bei Atemnot, Schmerzen in der Brust oder Verwirrtheit sofort zum Arzt.</p>',
    '<p>Грипът започва внезапно, с висока температура, кашлица и болки в мускулите. Повечето хора оздравяват след една до две седмици.</p><p>При задух, болка в гърдите или обърканост веднага потърсете лекар.</p>',
  ),
  'M25.569': text(
    '<p>After a strain the knee needs rest for some days, then gentle movement.</p><p>See a doctor when it can’t carry you, is hot and red, or doesn’t get better within a few weeks.</p>',
    '<p>Nach einer Überlastung braucht das Knie einige Tage Ruhe, dann sanfte Bewegung.</p><p>Gehen Sie zum Arzt, wenn es Sie nicht trägt, heiß und rot ist oder nach einigen Wochen nicht besser wird.</p>',
    '<p>След претоварване коляното има нужда от няколко дни покой, а после от леки движения.</p><p>Потърсете лекар, ако не Ви държи, ако е топло и зачервено или ако не се подобри за няколко седмици.</p>',
  ),
  'D50.9': text(
    '<p>Without enough iron the body can’t make enough red blood cells. One tires easily and looks pale.</p><p>The doctor also looks for the reason: why the iron is missing.</p>',
    '<p>Ohne genug Eisen kann der Körper nicht genug rote Blutkörperchen bilden. Man ermüdet leicht und ist blass.</p><p>Der Arzt sucht auch den Grund, warum das Eisen fehlt.</p>',
    '<p>Без достатъчно желязо организмът не може да произвежда достатъчно червени кръвни клетки. Човек се уморява лесно и е блед.</p><p>Лекарят търси и причината за недостига.</p>',
  ),
  'E11.9': text(
    '<p>The body no longer makes good use of insulin, so there is too much sugar in the blood.</p><ul><li>Moving more and eating well help from the first day.</li><li>Tablets or insulin do the rest.</li><li>Eyes, feet and kidneys are looked at once a year.</li></ul>',
    '<p>Der Körper nutzt Insulin nicht mehr gut, und im Blut ist zu viel Zucker.</p><ul><li>Bewegung und gutes Essen helfen vom ersten Tag an.</li><li>Tabletten oder Insulin tun den Rest.</li><li>Augen, Füße und Nieren werden einmal im Jahr untersucht.</li></ul>',
    '<p>Организмът вече не използва добре инсулина и в кръвта има твърде много захар.</p><ul><li>Движението и здравословното хранене помагат от първия ден.</li><li>Таблетки или инсулин правят останалото.</li><li>Очите, стъпалата и бъбреците се преглеждат веднъж годишно.</li></ul>',
  ),
};
