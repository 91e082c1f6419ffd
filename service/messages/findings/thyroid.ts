/*
 * Describes an underactive thyroid in three languages, with a dosage for a medicine that the
 * patient already takes. `index.ts` finds it by condition name and specialty, and looks up the
 * dosage by the medicine's id. Nothing is prescribed from here to somebody who doesn't take that
 * medicine yet.
 */
import { text } from '../../demo/texts';
import type { Finding } from './finding';

/**
 * The key in `renewed` must equal the `id` that `medicineNamed` returns for the patient's
 * treatment, otherwise `renewedFor` finds no dosage and drops the medicine. As there are no
 * `medicines` to fall back on, `medicinesFor` then returns an empty list if this is the first
 * illness found. The half hour before breakfast is stated in the advice, the plan and the dosage,
 * so these three have to change together.
 */
export const thyroid: Finding = {
  fields: ['endocrinology', 'general'],
  name: text('Underactive thyroid', 'Schilddrüsenunterfunktion', 'Намалена функция на щитовидната жлеза'),
  description: text(
    'Your thyroid makes too little of its hormone. The tablet replaces what is missing, and blood tests show whether the dose is right.',
    'Ihre Schilddrüse bildet zu wenig von ihrem Hormon. Die Tablette ersetzt, was fehlt, und Blutproben zeigen, ob die Dosis stimmt.',
    'Щитовидната жлеза произвежда твърде малко хормон. Таблетката замества липсващото, а кръвните изследвания показват дали дозата е точна.',
  ),
  advice: text(
    'Take the tablet half an hour before breakfast, and calcium only in the evening.',
    'Nehmen Sie die Tablette eine halbe Stunde vor dem Frühstück, und Calcium nur abends.',
    'Вземайте таблетката половин час преди закуска, а калция само вечер.',
  ),
  followup: text('nine months', 'neun Monate', 'девет месеца'),
  plan: {
    name: text('A year with your thyroid', 'Ein Jahr mit der Schilddrüse', 'Една година с щитовидната жлеза'),
    description: text(
      'Each day: the tablet half an hour before breakfast, calcium only in the evening.\nAfter six months: write to me how you sleep, and whether you feel cold.\nAfter a year: a blood test, and then we decide about the dose.',
      'Jeden Tag: die Tablette eine halbe Stunde vor dem Frühstück, Calcium nur abends.\nNach sechs Monaten: Schreiben Sie mir, wie Sie schlafen und ob Sie frieren.\nNach einem Jahr: eine Blutprobe, danach entscheiden wir über die Dosis.',
      'Всеки ден: таблетката половин час преди закуска, калций само вечер.\nСлед шест месеца: пишете ми как спите и дали Ви е студено.\nСлед една година: кръвно изследване и тогава решаваме за дозата.',
    ),
  },
  referral: {
    to: 'endocrinology',
    message: text(
      'I would like a colleague to look at your thyroid by ultrasound.',
      'Ich möchte Ihre Schilddrüse mit Ultraschall untersuchen lassen.',
      'Нека колега прегледа щитовидната Ви жлеза с ултразвук.',
    ),
    note: text(
      'It takes ten minutes and doesn’t hurt.',
      'Das dauert zehn Minuten und tut nicht weh.',
      'Отнема десет минути и не боли.',
    ),
  },
  renewed: {
    levothyroxine: text(
      'one tablet in the morning, half an hour before breakfast',
      'morgens eine Tablette, eine halbe Stunde vor dem Frühstück',
      'сутрин по една таблетка, половин час преди закуска',
    ),
  },
};
