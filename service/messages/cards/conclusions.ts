import { type Text, text } from '../../demo/texts';
import { findingOf, medicinesFor } from '../findings';
import { type Card, notPrepared } from './card';
import { newPrescription } from './prescriptions';

/** The page of a card doesn't say that a program answers. */
const example = ({ en, de, bg }: Text) => text(`Example: ${en}`, `Beispiel: ${de}`, `Пример: ${bg}`);

export const diagnosis: Card = {
  words: text('diagnosis', 'Diagnose', 'диагноза'),
  write(scene) {
    const { say } = scene;
    const finding = findingOf(scene);
    if (!finding) return cannotHelp.write(scene);
    const medicines = medicinesFor(scene, [finding]);
    const prescription = medicines.length ? newPrescription(scene, medicines) : undefined;
    return {
      conclusionType: 'diagnosis',
      conclusion: JSON.stringify({
        name: say(example(finding.name)),
        description: say(finding.description),
        treatment: { medicines: prescription?.medicines, description: say(finding.advice) },
        prescription,
        followup: { needed: true, info: say(finding.followup) },
      }),
    };
  },
};

export const treatmentPlan: Card = {
  words: text('treatment plan', 'Behandlungsplan', 'план за лечение'),
  write(scene) {
    const { say } = scene;
    const plan = findingOf(scene)?.plan;
    if (!plan) return { message: say(notPrepared) };
    return {
      conclusionType: 'treatmentPlanConclusion',
      conclusion: JSON.stringify({ name: say(example(plan.name)), description: say(plan.description) }),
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
    'I am sorry, I can’t judge this from a distance. Please see a doctor near you. You won’t be charged.',
    'Das kann ich aus der Ferne leider nicht beurteilen. Bitte gehen Sie zu einem Arzt in Ihrer Nähe. Es kostet Sie nichts.',
    'Съжалявам, не мога да преценя това от разстояние. Моля, потърсете лекар наблизо. Няма да платите нищо.',
  ),
);
