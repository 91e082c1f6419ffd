import { type Text, text } from '../../demo/texts';
import type { Card } from './card';
import { CETIRIZINE, newPrescription, type PrescribedMedicine } from './prescriptions';

const forTheNose: PrescribedMedicine[] = [
  {
    name: 'Nasomer 50 µg',
    ingredients: text('mometasone', 'Mometason', 'мометазон'),
    dosage: text(
      'two puffs into each nostril in the evening',
      'abends zwei Sprühstöße je Nasenloch',
      'вечер по две впръсквания във всяка ноздра',
    ),
  },
  {
    name: 'Cetrilin 10 mg',
    ingredients: CETIRIZINE,
    dosage: text(
      'one tablet before sleep, for two weeks',
      'zwei Wochen lang eine Tablette vor dem Schlafen',
      'по една таблетка преди сън, две седмици',
    ),
  },
];

const DIAGNOSIS = text('Hay fever', 'Heuschnupfen', 'Сенна хрема');

export const diagnosis: Card = {
  words: text('diagnosis', 'diagnose', 'диагноз'),
  write(scene) {
    const prescription = newPrescription(scene, forTheNose);
    return {
      conclusionType: 'diagnosis',
      conclusion: JSON.stringify({
        name: scene.say(DIAGNOSIS),
        description: scene.say(
          text(
            'Your nose reacts to grass pollen. That is annoying, but harmless, and it can be treated well. Your lungs are clear, so the cough comes from your nose too.',
            'Ihre Nase reagiert auf Gräserpollen. Das ist lästig, aber harmlos und gut behandelbar. Ihre Lunge ist frei, auch der Husten kommt also von der Nase.',
            'Носът Ви реагира на полени от треви. Това е неприятно, но безобидно и се лекува добре. Белите дробове са чисти, значи и кашлицата идва от носа.',
          ),
        ),
        treatment: {
          medicines: prescription.medicines,
          description: scene.say(
            text(
              'Keep the windows closed in the morning and wash your hair before sleep.',
              'Halten Sie morgens die Fenster geschlossen und waschen Sie abends die Haare.',
              'Сутрин дръжте прозорците затворени, а вечер мийте косата си.',
            ),
          ),
        },
        prescription,
        followup: { needed: true, info: scene.say(text('two weeks', 'zwei Wochen', 'две седмици')) },
      }),
    };
  },
};

export const treatmentPlan: Card = {
  words: text('treatment plan', 'behandlungsplan', 'план за лечение'),
  write: ({ say }) => ({
    conclusionType: 'treatmentPlanConclusion',
    conclusion: JSON.stringify({
      name: say(text('Six weeks for your knee', 'Sechs Wochen für Ihr Knie', 'Шест седмици за Вашето коляно')),
      description: say(
        text(
          'Weeks 1 and 2: ten minutes on the exercise bike each day, no stairs with loads.\nWeeks 3 and 4: the exercises from https://knee.example/exercises, three times a week.\nWeeks 5 and 6: walks of up to an hour. Stop when it hurts, and write to me.',
          'Woche 1 und 2: täglich zehn Minuten auf dem Heimtrainer, keine Lasten auf der Treppe.\nWoche 3 und 4: dreimal in der Woche die Übungen von https://knee.example/exercises.\nWoche 5 und 6: Spaziergänge bis zu einer Stunde. Hören Sie auf, wenn es wehtut, und schreiben Sie mir.',
          'Седмици 1 и 2: по десет минути на велоергометъра всеки ден, без товари по стълбите.\nСедмици 3 и 4: упражненията от https://knee.example/exercises, три пъти седмично.\nСедмици 5 и 6: разходки до един час. Спрете, ако заболи, и ми пишете.',
        ),
      ),
    }),
  }),
};

const withoutCard = (conclusionType: string, message: Text): Card => ({
  write: ({ say }) => ({
    conclusionType,
    message: say(message),
    conclusion: JSON.stringify({ description: say(message) }),
  }),
});

export const visitDoctor = withoutCard(
  'visitDoctor',
  text(
    'I would like somebody to listen to your lungs. Please see a doctor near you this week.',
    'Ihre Lunge sollte jemand abhören. Bitte gehen Sie noch diese Woche zu einem Arzt in Ihrer Nähe.',
    'Някой трябва да преслуша белите Ви дробове. Моля, посетете лекар наблизо още тази седмица.',
  ),
);

export const cannotHelp = withoutCard(
  'cannotHelp',
  text(
    'I am sorry, I can’t judge this from a distance. You won’t be charged.',
    'Das kann ich aus der Ferne leider nicht beurteilen. Es kostet Sie nichts.',
    'Съжалявам, не мога да преценя това от разстояние. Няма да платите нищо.',
  ),
);
