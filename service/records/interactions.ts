/*
 * Holds a fixed table of medicines that affect each other, and turns a list of typed names into
 * the warnings that apply to it. The names are first resolved to entries of the medicine
 * catalogue. Then each pair of these is looked up in the table, and what is found comes back as
 * plain strings in the asked language. The result follows the order of the names, and within one
 * pair the order of the table.
 */
import { inLanguage, type Text, text } from '../demo/texts';
import { type Medicine, medicineNamed } from './medicines';

interface Interaction {
  /** ids of medicines: each of the first list interacts with each of the second */
  between: [string[], string[]];
  /**
   * Left out where no level is given, as for levothyroxine with omeprazole; the result then says
   * 'N/A'.
   */
  severity?: Text;
  description: Text;
}

const moderate = text('Moderate', 'Mäßig', 'Умерена');
const critical = text('Critical', 'Kritisch', 'Критична');

/**
 * Ids must be spelt as in the medicine catalogue, since they are compared as whole strings: an id
 * that no medicine has matches nothing and raises no error.
 */
const interactions: Interaction[] = [
  {
    between: [['levothyroxine'], ['calcium', 'iron']],
    severity: moderate,
    description: text(
      'The body takes up less of the thyroid hormone. Take the two at least four hours apart.',
      'Der Körper nimmt weniger Schilddrüsenhormon auf. Nehmen Sie beides mit mindestens vier Stunden Abstand.',
      'Организмът усвоява по-малко от хормона на щитовидната жлеза. Вземайте ги с поне четири часа разлика.',
    ),
  },
  {
    between: [['levothyroxine'], ['omeprazole']],
    description: text(
      'Some people need a little more of the thyroid hormone. A blood test after some weeks shows it.',
      'Manche brauchen etwas mehr Schilddrüsenhormon. Eine Blutprobe nach einigen Wochen zeigt es.',
      'Някои хора имат нужда от малко повече хормон. Кръвно изследване след няколко седмици го показва.',
    ),
  },
  {
    between: [['ibuprofen'], ['candesartan', 'lisinopril', 'ramipril']],
    severity: moderate,
    description: text(
      'Ibuprofen can raise the blood pressure again and strain the kidneys. Ask your doctor first.',
      'Ibuprofen kann den Blutdruck wieder erhöhen und die Nieren belasten. Fragen Sie vorher Ihren Arzt.',
      'Ибупрофенът може отново да повиши кръвното и да натовари бъбреците. Първо попитайте лекаря си.',
    ),
  },
  {
    between: [['candesartan'], ['lisinopril', 'ramipril']],
    severity: critical,
    description: text(
      'Together they can harm the kidneys and raise the potassium. As a rule only one of them is taken.',
      'Zusammen können sie den Nieren schaden und das Kalium erhöhen. In der Regel wird nur eines davon genommen.',
      'Заедно могат да увредят бъбреците и да повишат калия. По правило се приема само едното.',
    ),
  },
  {
    between: [['warfarin'], ['acetylsalicylic-acid', 'clarithromycin', 'ibuprofen']],
    severity: critical,
    description: text(
      'Dangerous bleeding becomes more likely. Don’t take them together unless your doctor knows of both.',
      'Gefährliche Blutungen werden wahrscheinlicher. Nehmen Sie beides nur zusammen, wenn Ihr Arzt davon weiß.',
      'Опасно кървене става по-вероятно. Не ги вземайте заедно, освен ако лекарят Ви знае и за двете.',
    ),
  },
  {
    between: [['ibuprofen'], ['acetylsalicylic-acid']],
    severity: moderate,
    description: text(
      'The protection of the heart can become weaker, and the stomach bleeds more easily.',
      'Der Schutz für das Herz kann nachlassen, und der Magen blutet leichter.',
      'Защитата на сърцето може да отслабне, а стомахът кърви по-лесно.',
    ),
  },
  {
    between: [['clarithromycin'], ['atorvastatin', 'simvastatin']],
    severity: critical,
    description: text(
      'Muscles can be badly harmed. Your doctor will pause one of them or choose another.',
      'Die Muskeln können schwer geschädigt werden. Ihr Arzt setzt eines davon aus oder wählt ein anderes.',
      'Мускулите могат да бъдат тежко увредени. Лекарят Ви ще спре временно едното или ще избере друго.',
    ),
  },
];

/**
 * Tries both directions, because the table names a pair once while a patient may list it either
 * way: ramipril before ibuprofen matches through the second half.
 */
const isAbout = ({ between: [one, other] }: Interaction, a: Medicine, b: Medicine) =>
  (one.includes(a.id) && other.includes(b.id)) || (one.includes(b.id) && other.includes(a.id));

/** Returns the known interactions between any two of these medicines. */
export function interactionsBetween(names: string[], language: string) {
  // A name without a medicine becomes an empty list and drops out. The Set compares objects, which
  // works because medicineNamed returns the catalogue's own entry: "Ibuprofen 400" and "ibuprofen"
  // become one medicine, which is then never paired with itself.
  const known = [...new Set(names.flatMap((name) => medicineNamed(name) ?? []))];
  // Pairs a medicine only with those after it, so that no pair is told twice: warfarin, ibuprofen
  // and ramipril give three pairs, of which two are in the table. Fewer than two medicines give an
  // empty list.
  return known.flatMap((medicine, index) =>
    known.slice(index + 1).flatMap((target) =>
      interactions
        .filter((interaction) => isAbout(interaction, medicine, target))
        .map(({ severity, description }) => ({
          nameResolved: inLanguage(medicine.name, language),
          targetNameResolved: inLanguage(target.name, language),
          description: inLanguage(description, language),
          severity: severity ? inLanguage(severity, language) : 'N/A',
        })),
    ),
  );
}
