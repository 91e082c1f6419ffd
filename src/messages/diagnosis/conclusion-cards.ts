import { untilIdle } from '../../shell/helpers/later';
import type { Services } from '../../shell/services';
import { plainCopy } from '../../toolkit';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { CardPress } from '../model/card-press';
import type { PreparedMessage } from '../model/prepared-message';
import type { ConclusionType, ThreadMessage } from '../model/thread-message';
import type { CardKind, ThreadExtension, ThreadPart } from '../model/thread-part';
import { conclusionOf, prescriptionOf } from '../rules/conclusion';
import DiagnosisCard from './cards/DiagnosisCard.vue';
import PrescriptionCard from './cards/PrescriptionCard.vue';
import TreatmentPlanCard from './cards/TreatmentPlanCard.vue';

interface Members {
  onViewDiagnosis(press: CardPress): void;
  onViewPrescription(press: CardPress): void;
  onViewTreatmentPlan(press: CardPress): void;
  onSendToPharmacy(press: CardPress): void;
}

declare module '../conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {}
}

/** Creates the handler for a button of a card. The handler calls `use` with a copy of the record that the card shows,
 *  such as a diagnosis. */
const withRecord =
  <Found>(find: (message: ThreadMessage) => Found | undefined, use: (found: Found, messageId: string) => void) =>
  (press: CardPress): void => {
    press.preventDefault?.();
    const found = find(press.data.originalMessage);
    if (found) use(plainCopy(found), press.data._id);
  };

/** Opens the screens for the buttons of diagnoses, treatment plans and prescriptions. */
function createPart(thread: PatientThreadViewModel, services: Services): ThreadPart & { members: Members } {
  const diagnosisModule = () => services.moduleService.getModuleByName('diagnosis')!;
  const optionsOf = (messageId: string) => ({ messageId, allowSendToPharmacy: Boolean(thread.allowSendToPharmacy) });
  thread.bind('viewDiagnosis', (event) => void diagnosisModule().showDiagnosis(event.diagnosis, event.options));
  thread.bind(
    'viewPrescription',
    (event) => void diagnosisModule().showPrescription(event.prescription, event.options),
  );
  thread.bind(
    'viewTreatmentPlan',
    (event) => void diagnosisModule().showTreatmentPlan(event.treatmentPlan, event.options),
  );
  let isPrepared = false;
  const prepare = async () => {
    isPrepared = true;
    await untilIdle();
    // Errors of this prefetch are ignored. If the code is still missing when a button is pressed, the button shows the
    // error.
    await diagnosisModule()
      .prepare()
      .catch(() => {
        isPrepared = false;
      });
  };
  return {
    onCard(card) {
      if (!isPrepared && (card.originalMessage.conclusion || prescriptionOf(card.originalMessage))) void prepare();
    },
    members: {
      onViewDiagnosis: withRecord(conclusionOf, (diagnosis, messageId) =>
        thread.trigger('viewDiagnosis', { diagnosis, options: optionsOf(messageId) }),
      ),
      onViewPrescription: withRecord(prescriptionOf, (prescription, messageId) =>
        thread.trigger('viewPrescription', { prescription, options: optionsOf(messageId) }),
      ),
      onViewTreatmentPlan: withRecord(conclusionOf, (treatmentPlan, messageId) =>
        thread.trigger('viewTreatmentPlan', { treatmentPlan, options: { messageId } }),
      ),
      onSendToPharmacy: withRecord(
        prescriptionOf,
        (prescription, messageId) =>
          void diagnosisModule().sendPrescriptionToPharmacy(prescription, optionsOf(messageId)),
      ),
    },
  };
}

/** Defines the card for one type of conclusion. The card is shown below the message that contains the conclusion. */
const conclusionCard = (type: ConclusionType, component: CardKind['component']): CardKind => ({
  fits: ({ originalMessage }) => originalMessage.conclusionType === type && Boolean(conclusionOf(originalMessage)),
  isAddition: true,
  component,
});

const conclusionCards = [
  conclusionCard('diagnosis', DiagnosisCard),
  conclusionCard('treatmentPlanConclusion', TreatmentPlanCard),
  conclusionCard('patientPrescription', PrescriptionCard),
];

/** Shows nothing. Messages that have only a conclusion get this component in place of the usual text bubble. The
 *  conclusion is still shown, because `conclusionCard` marks its cards with `isAddition`, and such cards are shown
 *  under the message, whatever component the message itself has. */
const Nothing = () => null;
const isWordless = (card: PreparedMessage): boolean =>
  !card.text && !card.images?.length && conclusionCards.some(({ fits }) => fits!(card));

export const conclusions: ThreadExtension = {
  create: createPart,
  cards: [
    { fits: isWordless, component: Nothing },
    ...conclusionCards,
    { templates: ['prescription-msg-card'], component: PrescriptionCard },
  ],
};
