/*
 * Holds the texts and the price for the explanation of free follow-up questions, which is used in
 * two ways. As a step, `load` takes the data from the context and opens the view; from a doctor's
 * page, `showForDoctor` fills the same fields and turns on `helpMode`. That flag decides whether
 * continuing completes the step or just goes back.
 */
import type { DoctorRecord } from '../../../doctors';
import { format, texts } from '../../../localization';
import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { StepEvents, StepViewModel } from '../../../shell/steps/wizard-step';
import { BACK, ViewModel } from '../../../toolkit';
import type { NewMessageContext, PaymentFacts } from '../new-message-context';

type Needs = Pick<Services, 'navigation' | 'priceService' | 'user' | 'viewService'>;

/** Explains for how long further questions are free after a consultation. */
export class FollowupHelpViewModel extends ViewModel<StepEvents> implements StepViewModel {
  wizardPaymentData?: PaymentFacts;
  followupDaysText = '';
  followupDesc = '';
  /** True if the explanation was opened from a doctor's page, and isn't a step of a new conversation. */
  helpMode = false;

  constructor(private readonly services: Needs) {
    super();
  }

  load(view: ViewEntry | undefined, { otherRecipient, wizardPaymentData }: NewMessageContext = {}): void {
    // The fields are filled before the navigation, so the view has its data when it opens.
    this.setDays(otherRecipient as DoctorRecord);
    this.wizardPaymentData = wizardPaymentData;
    this.services.viewService.navigateToView(view!, this);
  }

  showForDoctor(doctor: DoctorRecord): void {
    const { doctorConsultationPrice: price } = doctor;
    this.helpMode = true;
    // Without a consultation price this stays empty, and `isConsultationPriceVisible` then hides
    // the price.
    this.wizardPaymentData = price && {
      priceFormatted: this.services.priceService.formatPrice(price.price, price.sign),
    };
    this.setDays(doctor);
  }

  /**
   * A doctor without this text gets an empty string, also within the description.
   */
  setDays({ followupDaysText = '' }: Pick<DoctorRecord, 'followupDaysText'>): void {
    this.followupDaysText = followupDaysText;
    this.followupDesc = format(texts.followupDesc, followupDaysText);
  }

  isConsultationPriceVisible(): boolean {
    const { priceFormatted, voucherEnabled } = this.wizardPaymentData ?? {};
    // An unset `voucherEnabled` counts as no voucher. A formatted price is still hidden if a
    // voucher pays or the patient has at least one paid service.
    return Boolean(priceFormatted) && !voucherEnabled && !this.services.user.customData.paidServices?.length;
  }

  onContinue(): void {
    if (this.helpMode) this.services.navigation.navigate(BACK);
    else this.trigger('done', {});
  }

  onNavigateBack(): void {
    this.trigger('view_closed', {});
  }
}
