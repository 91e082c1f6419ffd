/*
 * Leads a patient from choosing a person and a doctor to the sub-wizard that fits, with one
 * context object carrying the data between the steps. `start` records the starting values and may
 * set a recipient. The steps then ask for what is still open, connect the doctor and look for a
 * running consultation. A step whose `create` returns undefined shows no view. The order matters,
 * because the connecting step replaces `otherRecipient` and resets the flags that the two steps
 * after it read or set. At the end, `_done` may first ask for a confirmation.
 */
import type { DoctorRecord } from '../../doctors';
import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { StepWizard } from '../../shell/steps/step-wizard';
import { WizardHost } from '../../shell/steps/wizard-host';
import { NewCaseWizard } from '../new-case/new-case-wizard';
import { NewMessageViews } from '../views';
import { AskDoctorWizard } from './ask/ask-doctor-wizard';
import { isOwnDoctors, type NewMessageContext } from './new-message-context';
import { PayDoctorWizard } from './pay/pay-doctor-wizard';
import { prepareRecipient } from './prepare-recipient';
import { SelectOtherRecipientViewModel } from './select-other-recipient-view-model';
import { SelectPatientViewModel } from './select-patient-view-model';
import { SubscribeDoctorWizard } from './subscribe/subscribe-doctor-wizard';

/** Steps with which the patient starts a new conversation. */
export class PatientNewMessageWizard extends StepWizard<NewMessageContext> {
  readonly askDoctorWizard: WizardHost;
  readonly payDoctorWizard: WizardHost;
  readonly subscriptionWizard: WizardHost;
  readonly newCaseWizard: WizardHost;

  constructor(private readonly all: Services) {
    super(all);
    this.newCaseWizard = new WizardHost(new NewCaseWizard(all));
    this.askDoctorWizard = new WizardHost(new AskDoctorWizard(all));
    this.payDoctorWizard = new WizardHost(new PayDoctorWizard(all));
    this.subscriptionWizard = new WizardHost(new SubscribeDoctorWizard(all));
    this.steps = [
      {
        id: 'selectPatient',
        view: NewMessageViews.selectPatient,
        create: ({ hasFamilyMembers }) => (hasFamilyMembers ? new SelectPatientViewModel(all) : undefined),
      },
      {
        id: 'selectOtherRecipient',
        view: NewMessageViews.selectOtherRecipient,
        // A recipient from the caller or from `#chooseRecipient` makes this question unnecessary.
        // Going back from the list deletes `otherRecipient`, so the question comes up again.
        create: ({ otherRecipient }) => (otherRecipient ? undefined : new SelectOtherRecipientViewModel(all)),
      },
      {
        id: 'prepare_recipient',
        worker_step: true,
        work(context) {
          // Resets the results for an earlier recipient, because the patient may have gone back and chosen another one.
          const { isPaymentWanted: startPayDoctorWizard } = context;
          // `prepareRecipient` and `#checkServices` both overwrite `startPayDoctorWizard`, so the
          // wish is restored from `isPaymentWanted`. For example, a new connection sets the flag
          // to true, and a known doctor chosen afterwards leaves it alone. Without the reset, that
          // doctor would lead to the payment too.
          Object.assign(context, { startPayDoctorWizard, showHelpStep: false, showServicesDialog: false });
          return prepareRecipient(context, all);
        },
      },
      {
        id: 'check_show_services_dialog',
        // Used for its effect on the context alone. It must run after the connecting step, which
        // clears `showServicesDialog` and puts the connected record into `otherRecipient`.
        create: (context) => {
          this.#checkServices(context);
          return undefined;
        },
      },
      { id: 'select_wizard', create: (context) => this.#subWizard(context) },
    ];
  }

  override async start(context: NewMessageContext): Promise<void> {
    context.name = 'PatientNewMessageWizard';
    context.isPaymentWanted = context.startPayDoctorWizard;
    // Set before `#chooseRecipient` runs, so that the default recipient chosen there doesn't count
    // as preselected.
    if (context.otherRecipient) context.otherRecipientPreselected = true;
    // Must be taken before the wait below, because the patient can leave the view while the list
    // of doctors is read.
    const isHere = this.all.viewService.rememberView();
    try {
      await this.#chooseRecipient(context);
    } catch (error) {
      // If the list can't be read, the patient gets the message and no step starts.
      void this.all.dialogs.showMessage(error);
      return;
    }
    if (isHere()) super.start(context);
  }

  protected override async _done(context: NewMessageContext): Promise<void> {
    if (context.showServicesDialog) {
      const goesOn = await this.all.dialogs.showConfirmWithOptions({
        title: texts.ongoingConsultation,
        message: texts.ongoingConsultationDescription,
        confirmButtons: texts.ongoingConsultationConfirmButtons,
      });
      // A refusal returns before the base class's `_done`, so the steps aren't completed.
      if (!goesOn) return;
    }
    super._done(context);
  }

  /** Sets the service's own doctors as the recipient if the patient has no other doctor. Otherwise, a later step asks
   *  for the recipient. */
  async #chooseRecipient(context: NewMessageContext): Promise<void> {
    if (context.otherRecipient) return;
    const { doctorService, loadingTool } = this.all;
    const reading = doctorService.getKnownDoctors();
    loadingTool.guardSlowRead(reading);
    // Hospitals and doctors who haven't accepted don't count. A list with one accepted hospital
    // therefore leads straight to the service's own doctors.
    const hasOwn = (await reading).some(({ isAccepted, isHospital }) => isAccepted && !isHospital);
    if (!hasOwn) context.otherRecipient = doctorService.getVemoraDoctor();
  }

  /**
   * Concerns patients with paid services who write to a doctor of their own. If the consultation
   * has ended, the doctor's pending prepayment decides between paying and asking, replacing what
   * `prepareRecipient` has set. If it is still running, `_done` asks for a confirmation later.
   */
  #checkServices(context: NewMessageContext): void {
    const { consultationTimeChecker, user } = this.all;
    const { otherRecipient } = context;
    if (!otherRecipient || isOwnDoctors(otherRecipient) || !user.customData.paidServices?.length) return;
    const doctor: DoctorRecord = otherRecipient;
    if (consultationTimeChecker.checkConsultationEnded(doctor, doctor.prepaymentDef?.prepaymentSetting)) {
      context.startPayDoctorWizard = doctor.isPendingPrepayment;
      context.showHelpStep = true;
    } else context.showServicesDialog = true;
  }

  #subWizard(context: NewMessageContext): WizardHost | undefined {
    const { otherRecipient, startPayDoctorWizard, startSubscriptionWizard } = context;
    const { askDoctorWizard, newCaseWizard, payDoctorWizard, subscriptionWizard } = this;
    // The same four wizards serve every new conversation. So the listeners that were added to them for the previous
    // conversation are removed first.
    for (const host of [askDoctorWizard, newCaseWizard, payDoctorWizard, subscriptionWizard]) host?.forget();
    // The order of these checks sets the priority: the service's own doctors come before a wanted
    // subscription, and a subscription comes before a payment.
    if (isOwnDoctors(otherRecipient)) return newCaseWizard;
    if (!startSubscriptionWizard) return startPayDoctorWizard ? payDoctorWizard : askDoctorWizard;
    if (!otherRecipient?.subscriptionDef?.hasActiveSubscription) return subscriptionWizard;
    // With an active subscription there is nothing left to offer, so the message replaces a
    // sub-wizard and the steps end without another view.
    void this.all.dialogs.showMessage(texts.alreadySubscribed);
    return;
  }
}
