/*
 * Lets a patient confirm an appointment after adding whatever contact data the profile lacks. The
 * constructor derives the displayed terms from the appointment, and `fillForm` must then read the
 * profile to decide which fields are asked for. `onConfirm` checks those fields and submits.
 * Missing data is saved to the profile first, and only then does the payment page open or the
 * confirmation go to the booking partner.
 */
import type { DoctorRecord } from '../../doctors';
import { nomenclature, texts } from '../../localization';
import { type PatientProfile, phoneText } from '../../profile';
import { type RecordForm, saveOwnChanges } from '../../shell/forms/record-form';
import { ScreenForm } from '../../shell/forms/screen-form';
import { getUserEmail, validateEmail } from '../../shell/helpers/email';
import type { Services } from '../../shell/services';
import { codeOf } from '../../widgets/inputs/telephone-code';
import { openPaymentPage } from '../open-page';
import { type AppointmentInfo, type ConfirmationLink, pathOf } from './appointment-info';

type ProfileData = Pick<PatientProfile, 'firstName' | 'lastName' | 'patientPhone' | 'personalEmail'>;

/**
 * Used for both `opened` and `entriesOf`, so the two cover the same four fields.
 */
const dataOf = ({ firstName, lastName, patientPhone, personalEmail }: PatientProfile): ProfileData => ({
  firstName,
  lastName,
  patientPhone,
  personalEmail,
});

/** Form for confirming an appointment. It shows the appointment, and asks for the data that the booking partner
 *  needs. */
export class ConfirmAppointmentViewModel
  extends ScreenForm<keyof Services>
  implements RecordForm<ProfileData, PatientProfile>
{
  readonly appointmentDate: string;
  readonly inPerson: boolean;
  readonly practice: string;
  /** true if the appointment must be paid in advance */
  readonly paid: boolean;
  /**
   * Like `desc`, stays empty unless the appointment must be paid in advance.
   */
  readonly price: string = '';
  readonly desc: string = '';
  readonly doctor: DoctorRecord;
  /**
   * This flag and the next two stay false until `fillForm` has read the profile.
   */
  namesVisible = false;
  emailVisible = false;
  phoneVisible = false;
  firstName = '';
  lastName = '';
  personalEmail = '';
  /** country with its telephone code, such as "Bulgaria +359", or only the code */
  selectedCodeOption = '';
  phoneNumberText = '';
  opened: ProfileData = {};
  readonly entriesOf = dataOf;
  readonly words = { patientPhone: phoneText } as const;
  #profile: PatientProfile = {};

  constructor(
    services: Services,
    private readonly info: AppointmentInfo,
    private readonly link: ConfirmationLink,
  ) {
    super(services);
    const { appointment, appointmentDate, doctor } = info;
    // Values in `details` win: a price of 50 outside and 60 inside gives 60. Without `details`,
    // the outer terms remain.
    const terms = { ...appointment, ...appointment.details };
    this.appointmentDate = appointmentDate;
    this.inPerson = !appointment.video;
    // Empty for a video appointment, even if the partner names a practice.
    this.practice = (this.inPerson && terms.practice_name) || '';
    this.paid = terms.prepayment === 'charge';
    if (this.paid) {
      this.price = services.priceService.formatPrice(terms.price ?? 0, terms.currency ?? '');
      this.desc = terms.reason_name ?? '';
    }
    this.doctor = services.doctorService.createDoctorShare(doctor);
  }

  get hasMissingFields(): boolean {
    return this.namesVisible || this.emailVisible || this.phoneVisible;
  }

  selectedCode(): string {
    return codeOf(this.selectedCodeOption);
  }

  /** Shows only the fields that the profile lacks, and fills in what is known about the patient. */
  async fillForm(): Promise<void> {
    const { profileService, verifiedDoctorService } = this.services;
    this.#profile = (await profileService.profile()) ?? {};
    this.opened = dataOf(this.#profile);
    const { firstName = '', lastName = '', patientPhone, personalEmail } = this.opened;
    // One missing name shows both fields, with the known one filled in.
    this.namesVisible = !firstName || !lastName;
    this.firstName = firstName;
    this.lastName = lastName;
    this.emailVisible = !personalEmail;
    // Suggests the user's own address, even when the field is hidden. `entered` leaves it out in
    // that case, so it can't replace the profile's address.
    this.personalEmail = getUserEmail();
    this.phoneVisible = !patientPhone?.phoneNumber;
    const country = verifiedDoctorService.getCurrentCountry();
    this.selectedCodeOption = nomenclature.locationCountry.find(({ value }) => value === country)?.telephoneCode ?? '';
  }

  async onConfirm(): Promise<void> {
    if (this.#isComplete()) await this.submit(() => this.#confirm());
  }

  #isComplete(): boolean {
    // The order decides which field is refused first, because only the first missing one is
    // reported.
    const asked = [
      ...(this.namesVisible ? (['firstName', 'lastName'] as const) : []),
      ...(this.emailVisible ? (['personalEmail'] as const) : []),
      ...(this.phoneVisible ? (['phoneNumberText'] as const) : []),
    ];
    // A field that contains only spaces counts as missing.
    const missing = asked.find((field) => !this[field].trim());
    if (missing) this.refuse(missing, texts.fillRequiredFields);
    else if (this.emailVisible && !validateEmail(this.personalEmail.trim()))
      this.refuse('personalEmail', texts.invalidEmail);
    else return true;
    return false;
  }

  /**
   * Contains only the fields that were shown, since spreading `false` adds nothing. With only the
   * phone missing, the result has just `patientPhone`, and a code of "+359" becomes "359".
   */
  get entered(): ProfileData {
    return {
      ...(this.namesVisible && { firstName: this.firstName.trim(), lastName: this.lastName.trim() }),
      ...(this.emailVisible && { personalEmail: this.personalEmail.trim().toLowerCase() }),
      ...(this.phoneVisible && {
        // Profiles store the telephone code without "+".
        patientPhone: { code: this.selectedCode().replace('+', ''), phoneNumber: this.phoneNumberText.trim() },
      }),
    };
  }

  readStored(): Promise<PatientProfile> {
    return this.services.profileService.readStoredProfile(this.#profile);
  }

  saveChanges(changes: ProfileData, stored: PatientProfile): Promise<unknown> {
    return this.services.profileService.updateProfileEntity(changes, stored);
  }

  async #confirm(): Promise<unknown> {
    const { navigation, requests, user, viewService } = this.services;
    // If the changes aren't saved, nothing is confirmed and no payment page opens. A complete
    // profile skips this step.
    if (this.hasMissingFields && !(await saveOwnChanges(this, this.services))) return;
    // With a payment address already in the appointment, the patient goes straight to payment and
    // no confirmation request is sent.
    if (this.info.payUrl) {
      openPaymentPage(this.services, this.info.payUrl);
      return;
    }
    const { payUrl } = await requests.postJSON<{ payUrl?: string }>(`confirmOrdavioAppointment/${pathOf(this.link)}`, {
      privateKey: user.getUserPrivateKey(),
    });
    // Returned as a function instead of being run here, so that leaving the screen is a separate
    // step after the confirmation has succeeded.
    return async () => {
      // Waits until the browser has gone back, because opening the payment page earlier could prevent that.
      if (viewService.leave(this)) await navigation.waitForCurrentView();
      openPaymentPage(this.services, payUrl);
    };
  }
}
