/*
 * Turns a completed medical form into the values a screen shows, and passes the user's actions on
 * to services. The constructor works out the displayed values once; emailing and downloading take
 * the record itself through `plainCopy` at each request. Choosing to email opens the address
 * input, and `sendMail` closes it, then either sends the form or asks again with an empty input.
 */
import { config } from '../../../config';
import type { ImageRecord } from '../../../documents';
import { formatDate, parseDate, scheduledDatesHelper, texts } from '../../../localization';
import type { ChosenDoctor } from '../../../messages';
import { validateEmail } from '../../../shell/helpers/email';
import type { Services } from '../../../shell/services';
import { plainCopy, type SheetAction, ViewModel } from '../../../toolkit';
import type { CompletedMedicalForm } from '../../model/completed-form';
import type { FormAnswer, FormPatientData } from '../../model/medical-form';
import type { MedicalFormResultService } from './medical-form-result-service';

type Needs = Pick<Services, 'dialogs' | 'links' | 'moduleService'>;

/** View model of a completed form, which can be read, emailed and downloaded. */
export class MedicalFormResultViewModel extends ViewModel {
  readonly questions: FormAnswer[];
  readonly patientProps: FormPatientData['patientProps'];
  readonly customFormName: string;
  readonly completedDate: string;
  readonly formActions: SheetAction[] = [
    { id: 'action_send_to_email', text: texts.sendByEmail },
    { id: 'action_download', text: texts.download },
  ];
  isMailOpen = false;
  email = '';

  constructor(
    private readonly services: Needs,
    private readonly results: MedicalFormResultService,
    private readonly form: CompletedMedicalForm,
  ) {
    super();
    const { completedDate, dateCreated, formAnswers, formName = '', formOptions, patientAnswers, patientData } = form;
    // Only a missing `formAnswers` leads to `patientAnswers`; an empty list counts as answers and
    // gives a form without questions.
    const questions = formAnswers ?? patientAnswers;
    if (!questions) throw new Error('A form without answers');
    const labels: Record<string, string> = texts.medicalFormLabels;
    this.questions = questions;
    // An empty label is looked up by the property's name, so `{ name: 'email', label: '' }` is
    // shown as "Email". A name without a known label keeps an empty one.
    this.patientProps = (patientData?.patientProps ?? []).map((prop) => ({
      ...prop,
      label: prop.label || (labels[prop.name] ?? ''),
    }));
    this.customFormName = formName;
    // `completedDate` is a local time without a time zone. Older records have no `completedDate`. They have
    // `dateCreated` instead, which includes its time zone.
    const date = parseDate(completedDate, true) ?? parseDate(dateCreated);
    // An empty `dateFormat` also falls back to the default format. If neither date can be used,
    // the text stays empty.
    this.completedDate = date ? formatDate(date, formOptions?.dateFormat || scheduledDatesHelper.FORMAT7_DATELIB) : '';
  }

  get formResultTitle(): string {
    return this.customFormName || texts.shortFormLabel;
  }

  onFormAction({ id }: SheetAction): void {
    if (id === 'action_download') void this.results.downloadMedicalForm(this.#copy());
    else this.#askAddress();
  }

  openImage(image: ImageRecord): void {
    void this.services.moduleService.getModuleByName('profile')?.openImage(plainCopy(image));
  }

  bookDoctor({ userId }: ChosenDoctor): void {
    this.services.links.openLinkSafe(`${config.vemoraDomainUrl}/book-doctor/${encodeURIComponent(userId)}`);
  }

  async sendMail(): Promise<void> {
    const email = this.email.trim().toLowerCase();
    this.isMailOpen = false;
    if (validateEmail(email)) {
      await this.results.emailMedicalForm(this.#copy(), email);
      return;
    }
    // The input opens again only after this promise has resolved.
    await this.services.dialogs.showMessage(texts.enteredEmailInvalid);
    this.#askAddress();
  }

  #askAddress(): void {
    this.email = '';
    this.isMailOpen = true;
  }

  #copy(): CompletedMedicalForm {
    return plainCopy(this.form);
  }
}
