/*
 * Turns plain lists of names into the people of the directory and tells from a name which voice a
 * doctor has. `namesOf` parses the lines, and `mixed` interleaves women and men into one list for
 * each country. The order matters outside this module, because `directory-doctors.ts` derives a
 * doctor's id, city and other data from the position. `voiceOfDoctor` compares the English
 * spelling with the men's names collected from the same lists, and a name it doesn't find, or no
 * name at all, gets the woman's voice.
 */
import { spoken, type Text, text } from './texts';

export interface Name {
  name: Text;
  /**
   * Comes from the list in which the name stands, not from the name itself. Men from `doctors.ts`
   * have no such mark, so their names have to be added to `men` by hand.
   */
  isWoman: boolean;
}

/** Reads names from lines that contain the Latin and the Cyrillic spelling. */
const namesOf = (lines: string, isWoman: boolean): Name[] =>
  lines
    .trim()
    .split('\n')
    .map((line) => {
      // The inner `trim` removes the indentation of the template strings. The separator includes
      // its spaces, so a line with a bare slash stays whole and has no Cyrillic part.
      const [latin = '', cyrillic] = line.trim().split(' / ');
      // English and German share the Latin spelling, so "Elena Dimitrova" serves for both and
      // "Елена Димитрова" for Bulgarian.
      return { name: text(latin, latin, cyrillic), isWoman };
    });

/** Returns the names of women and men in turn. */
const mixed = (women: string, men: string): Name[] => {
  const others = namesOf(men, false);
  // The women set the length: where the men run out, the remaining women follow one another, but
  // surplus men would be dropped. The women's list must therefore be at least as long. Bulgaria's
  // 24 women and 22 men give 46 names, the last three of them women.
  return namesOf(women, true).flatMap((woman, index) => [woman, ...(others[index] ? [others[index]] : [])]);
};

/** Names of the doctors in the directory, by country. The doctors whom the demo patient knows are in `doctors.ts`. */
export const names: Record<'bg' | 'gb' | 'us', Name[]> = {
  bg: mixed(
    `Elena Dimitrova / Елена Димитрова
    Desislava Ivanova / Десислава Иванова
    Rositsa Stoyanova / Росица Стоянова
    Kalina Georgieva / Калина Георгиева
    Nevena Todorova / Невена Тодорова
    Yana Hristova / Яна Христова
    Silvia Marinova / Силвия Маринова
    Vesela Petkova / Весела Петкова
    Boryana Nikolova / Боряна Николова
    Teodora Angelova / Теодора Ангелова
    Gergana Vasileva / Гергана Василева
    Mila Kostova / Мила Костова
    Ralitsa Ilieva / Ралица Илиева
    Antoaneta Popova / Антоанета Попова
    Zornitsa Yordanova / Зорница Йорданова
    Lyudmila Atanasova / Людмила Атанасова
    Daniela Mihaylova / Даниела Михайлова
    Iva Radeva / Ива Радева
    Tsvetelina Boneva / Цветелина Бонева
    Magdalena Zheleva / Магдалена Желева
    Snezhana Pavlova / Снежана Павлова
    Viktoria Raycheva / Виктория Райчева
    Plamena Dobreva / Пламена Добрева
    Evgenia Stefanova / Евгения Стефанова`,
    `Georgi Dimitrov / Георги Димитров
    Nikolay Stoychev / Николай Стойчев
    Stefan Kolarov / Стефан Коларов
    Dimitar Yankov / Димитър Янков
    Petar Vasilev / Петър Василев
    Hristo Bozhilov / Христо Божилов
    Martin Genchev / Мартин Генчев
    Kalin Tsonev / Калин Цонев
    Vladimir Asenov / Владимир Асенов
    Boris Lazarov / Борис Лазаров
    Todor Mladenov / Тодор Младенов
    Emil Kirov / Емил Киров
    Aleksandar Rusev / Александър Русев
    Ognyan Spasov / Огнян Спасов
    Yavor Gospodinov / Явор Господинов
    Krasimir Dechev / Красимир Дечев
    Lyubomir Panov / Любомир Панов
    Simeon Velkov / Симеон Велков
    Asen Tonchev / Асен Тончев
    Rumen Zahariev / Румен Захариев
    Pavel Uzunov / Павел Узунов
    Ivaylo Minchev / Ивайло Минчев`,
  ),
  gb: mixed(
    `Charlotte Hughes / Шарлот Хюз
    Priya Sharma / Прия Шарма
    Emily Clarke / Емили Кларк
    Fiona Campbell / Фиона Кембъл
    Amara Okafor / Амара Окафор
    Sophie Turner / Софи Търнър
    Aisha Rahman / Аиша Рахман
    Megan Evans / Меган Евънс
    Harriet Wood / Хариет Ууд
    Grace Bennett / Грейс Бенет
    Zoe Armstrong / Зоуи Армстронг
    Leila Haddad / Лейла Хадад`,
    `James Whitfield / Джеймс Уитфийлд
    Oliver Grant / Оливър Грант
    Rajesh Patel / Раджеш Пател
    Thomas Reid / Томас Рийд
    Daniel Osei / Даниел Осей
    William Foster / Уилям Фостър
    Gareth Morgan / Гарет Морган
    Samuel Bright / Самюъл Брайт
    Adam Kowalski / Адам Ковалски
    Henry Marsh / Хенри Марш
    Callum Fraser / Калъм Фрейзър`,
  ),
  us: mixed(
    `Jennifer Walsh / Дженифър Уолш
    Maria Gonzalez / Мария Гонсалес
    Grace Kim / Грейс Ким
    Danielle Brooks / Даниел Брукс
    Rachel Cohen / Рейчъл Коен
    Olivia Nguyen / Оливия Нгуен
    Hannah Lindqvist / Хана Линдквист
    Monica Rivera / Моника Ривера
    Tessa Coleman / Теса Коулман`,
    `Michael Sullivan / Майкъл Съливан
    Carlos Ramirez / Карлос Рамирес
    David Chen / Дейвид Чен
    Marcus Johnson / Маркъс Джонсън
    Anthony Russo / Антъни Русо
    Kevin Park / Кевин Парк
    Ethan Wallace / Итън Уолъс
    Samir Desai / Самир Десай`,
  ),
};

/** Names of all male doctors, including those whom the demo patient knows. */
const men = Object.values(names)
  .flat()
  .filter(({ isWoman }) => !isWoman)
  .map(({ name }) => name.en)
  .concat('Ivan Petrov', 'Paul Martin');

/** Returns whether a doctor speaks with the recordings of a man or of a woman. */
export const voiceOfDoctor = (name = ''): 'man' | 'woman' => (men.includes(spoken(name, 'en')) ? 'man' : 'woman');
