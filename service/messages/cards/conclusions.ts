import { type Text, text } from '../../demo/texts';
import { findingOf, medicinesFor } from '../findings';
import type { Card } from './card';
import { newPrescription } from './prescriptions';

/** Said in place of what a doctor can't know yet. */
export const knownTooLittle = text(
  'For that I still know too little. What troubles you most?',
  'Dafür weiß ich noch zu wenig. Was macht Ihnen am meisten zu schaffen?',
  'За това все още знам твърде малко. Какво Ви мъчи най-много?',
);

export const diagnosis: Card = {
  words: text('diagnosis', 'diagnose', 'диагноз'),
  write(scene) {
    const { say } = scene;
    const finding = findingOf(scene);
    if (!finding) return { message: say(knownTooLittle) };
    const medicines = medicinesFor(scene, finding);
    const prescription = medicines.length ? newPrescription(scene, medicines) : undefined;
    return {
      conclusionType: 'diagnosis',
      conclusion: JSON.stringify({
        name: say(finding.name),
        description: say(finding.description),
        treatment: { medicines: prescription?.medicines, description: say(finding.advice) },
        prescription,
        followup: { needed: true, info: say(finding.followup) },
      }),
    };
  },
};

export const treatmentPlan: Card = {
  words: text('treatment plan', 'behandlungsplan', 'план за лечение|плана\\sза\\sлечение'),
  write(scene) {
    const { say } = scene;
    const plan = findingOf(scene)?.plan;
    if (!plan) return { message: say(knownTooLittle) };
    return {
      conclusionType: 'treatmentPlanConclusion',
      conclusion: JSON.stringify({ name: say(plan.name), description: say(plan.description) }),
    };
  },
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
