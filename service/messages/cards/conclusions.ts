/*
 * Writes the messages in which a doctor sums up a case. Each has a `conclusionType` and a
 * `conclusion`, whose details are serialised into one JSON string. `diagnosis` and `treatmentPlan`
 * take their content from what `findingOf` returns for the scene, and both have a way out if it
 * returns nothing. The other two cards have fixed texts and share `withoutCard`.
 */
import { type Text, text } from '../../demo/texts';
import { findingOf, medicinesFor } from '../findings';
import { type Card, notPrepared } from './card';
import { newPrescription } from './prescriptions';

/** Marks a diagnosis or plan as an example, because a patient might take it for a real doctor's. */
const example = ({ en, de, bg }: Text) => text(`Example: ${en}`, `Beispiel: ${de}`, `Пример: ${bg}`);

export const diagnosis: Card = {
  words: text('diagnosis', 'Diagnose', 'диагноза'),
  // The fallback `cannotHelp` is declared further down. That works because it is read only when a
  // card is written, after the whole module has been loaded.
  write(scene) {
    const { say } = scene;
    const finding = findingOf(scene);
    if (!finding) return cannotHelp.write(scene);
    const medicines = medicinesFor(scene, [finding]);
    // With an empty list of medicines, `prescription` stays undefined. `JSON.stringify` leaves out
    // undefined properties, so the conclusion then has neither `prescription` nor
    // `treatment.medicines`.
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
    // Reached without a finding and also with a finding that has no plan. The answer is then a
    // plain message without `conclusionType`.
    if (!plan) return { message: say(notPrepared) };
    return {
      conclusionType: 'treatmentPlanConclusion',
      conclusion: JSON.stringify({ name: say(example(plan.name)), description: say(plan.description) }),
    };
  },
};

/**
 * The same text goes out twice, as the `message` and as the description in the conclusion.
 */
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

/**
 * Also stands in for `diagnosis`, so it has to work for a scene without a finding.
 */
export const cannotHelp = withoutCard(
  'cannotHelp',
  text(
    'In an emergency, call 112 now. I can’t judge this from a distance: please see a doctor near you.',
    'Im Notfall rufen Sie sofort die 112 an. Aus der Ferne kann ich das nicht beurteilen: Bitte gehen Sie zu einem Arzt in Ihrer Nähe.',
    'При спешност се обадете веднага на 112. Не мога да преценя това от разстояние: моля, потърсете лекар наблизо.',
  ),
);
