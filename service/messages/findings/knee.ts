/*
 * Describes knee pain in English, German and Bulgarian, as plain data with no logic of its own.
 * `findingsOf` in `index.ts` compares the condition names with the patient's active conditions,
 * and `fields` with the doctor's specialty. What is found then supplies the wording for advice,
 * follow-up, plan and referral.
 */
import { text } from '../../demo/texts';
import type { Finding } from './finding';

/**
 * The words in `name` are also the key for the lookup: a condition matches if it equals one of the
 * three after `asTyped`, so changing one can stop the match. There is neither `medicines` nor
 * `renewed` here, so `medicinesFor` gives an empty list when this is the one illness found. The
 * order in `index.ts` matters too: for a patient with both thyroid and knee illness at a general
 * doctor, `findingOf` returns the thyroid.
 */
export const knee: Finding = {
  fields: ['orthopaedics', 'general'],
  name: text('Knee pain', 'Knieschmerzen', 'Болка в коляното'),
  description: text(
    'A knee that hurts on the stairs mostly needs some weeks, and exercise that doesn’t hurt. If it locks or swells again, somebody has to look at it.',
    'Ein Knie, das auf der Treppe schmerzt, braucht meist einige Wochen und Bewegung, die nicht wehtut. Blockiert es oder schwillt es wieder an, muss es untersucht werden.',
    'Коляно, което боли по стълбите, обикновено има нужда от няколко седмици и движение, което не боли. Ако блокира или отново се подуе, трябва да се прегледа.',
  ),
  advice: text(
    'Go on with the physiotherapy, and spare your knee in the garden.',
    'Gehen Sie weiter zur Physiotherapie, und schonen Sie das Knie im Garten.',
    'Продължавайте с физиотерапията и щадете коляното в градината.',
  ),
  followup: text('three weeks', 'drei Wochen', 'три седмици'),
  plan: {
    name: text('Six weeks for your knee', 'Sechs Wochen für Ihr Knie', 'Шест седмици за Вашето коляно'),
    description: text(
      'Weeks 1 and 2: ten minutes on the exercise bike each day, no stairs with loads.\nWeeks 3 and 4: the exercises from https://knee.example/exercises, three times a week.\nWeeks 5 and 6: walks of up to an hour. Stop when it hurts, and write to me.',
      'Woche 1 und 2: täglich zehn Minuten auf dem Heimtrainer, keine Lasten auf der Treppe.\nWoche 3 und 4: dreimal in der Woche die Übungen von https://knee.example/exercises.\nWoche 5 und 6: Spaziergänge bis zu einer Stunde. Hören Sie auf, wenn es wehtut, und schreiben Sie mir.',
      'Седмици 1 и 2: по десет минути на велоергометъра всеки ден, без товари по стълбите.\nСедмици 3 и 4: упражненията от https://knee.example/exercises, три пъти седмично.\nСедмици 5 и 6: разходки до един час. Спрете, ако заболи, и ми пишете.',
    ),
  },
  referral: {
    to: 'orthopaedics',
    message: text(
      'I would like a colleague to look at your knee, too.',
      'Ich möchte, dass sich noch jemand Ihr Knie ansieht.',
      'Нека и друг колега прегледа коляното Ви.',
    ),
    note: text(
      'Should the exercises not be enough, you know where to go next.',
      'Sollten die Übungen nicht genügen, wissen Sie dann, wohin.',
      'Ако упражненията не стигнат, ще знаете към кого да се обърнете.',
    ),
  },
};
