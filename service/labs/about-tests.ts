import { type Text, text } from '../demo/texts';

/** HTML texts for patients about laboratory tests, by the test's id. */
export const aboutTests: Record<number, Text> = {
  101: text(
    '<p>Haemoglobin carries oxygen in the <b>red blood cells</b>.</p> A low value can mean anaemia.',
    '<p>Hämoglobin trägt den Sauerstoff in den <b>roten Blutkörperchen</b>.</p> Ein niedriger Wert kann auf Blutarmut hinweisen.',
    '<p>Хемоглобинът пренася кислорода в <b>червените кръвни клетки</b>.</p> Ниската стойност може да означава анемия.',
  ),
  104: text(
    'White blood cells fight infections. Their number rises with an infection or inflammation.',
    'Weiße Blutkörperchen wehren Infektionen ab. Bei einer Infektion oder Entzündung steigt ihre Zahl.',
    'Белите кръвни клетки се борят с инфекциите. Броят им се повишава при инфекция или възпаление.',
  ),
  112: text(
    'LDL brings cholesterol into the walls of the blood vessels. Lower values protect heart and brain.',
    'LDL bringt Cholesterin in die Gefäßwände. Niedrigere Werte schützen Herz und Gehirn.',
    'LDL пренася холестерол в стените на кръвоносните съдове. По-ниските стойности пазят сърцето и мозъка.',
  ),
  113: text(
    'HDL takes cholesterol back to the liver. Here higher values are better.',
    'HDL bringt Cholesterin zurück zur Leber. Hier sind höhere Werte besser.',
    'HDL връща холестерола в черния дроб. Тук по-високите стойности са по-добри.',
  ),
  121: text(
    'Healthy kidneys remove creatinine from the blood. It rises when they work less well.',
    'Gesunde Nieren entfernen Kreatinin aus dem Blut. Es steigt, wenn sie schlechter arbeiten.',
    'Здравите бъбреци изчистват креатинина от кръвта. Той се повишава, когато те работят по-слабо.',
  ),
  141: text(
    'TSH tells the thyroid gland how much hormone to make. A high value often means that the gland makes too little.',
    'TSH sagt der Schilddrüse, wie viel Hormon sie bilden soll. Ein hoher Wert bedeutet oft, dass sie zu wenig bildet.',
    'TSH казва на щитовидната жлеза колко хормон да произвежда. Високата стойност често означава, че тя произвежда твърде малко.',
  ),
  152: text(
    'Ferritin shows how much iron the body has in store.',
    'Ferritin zeigt, wie viel Eisen der Körper gespeichert hat.',
    'Феритинът показва колко желязо има в запас организмът.',
  ),
  161: text(
    'Blood sugar changes with every meal. The range is for a measurement before breakfast.',
    'Der Blutzucker ändert sich mit jeder Mahlzeit. Der Bereich gilt für eine Messung vor dem Frühstück.',
    'Кръвната захар се променя с всяко хранене. Границите са за измерване преди закуска.',
  ),
  171: text(
    'Haemoglobin A1c shows the average blood sugar of the last two to three months.',
    'Hämoglobin A1c zeigt den mittleren Blutzucker der letzten zwei bis drei Monate.',
    'Гликираният хемоглобин показва средната кръвна захар през последните два до три месеца.',
  ),
  173: text(
    'Vitamin D keeps the bones strong. Many people have too little of it in winter.',
    'Vitamin D hält die Knochen stark. Im Winter haben viele Menschen zu wenig davon.',
    'Витамин D поддържа костите здрави. През зимата на много хора не им достига.',
  ),
};
