import { config } from '../../../config';
import type { SpecialtyCode } from '../../../doctors';
import { compareTexts, format, nomenclature, texts } from '../../../localization';
import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { StepEvents, StepViewModel } from '../../../shell/steps/wizard-step';
import { ViewModel } from '../../../toolkit';
import type { NewMessageContext } from '../../new-message/new-message-context';

interface Specialty {
  id: string;
  text: string;
  value: SpecialtyCode;
  /** Key of the text that names the specialty in words that patients understand. */
  patientKey?: string;
}

type Needs = Pick<Services, 'dialogs' | 'links' | 'priceService' | 'viewService'>;

/** Step in which the patient chooses the doctors' specialty and the language of their answer. */
export class SelectSpecialtyViewModel extends ViewModel<StepEvents> implements StepViewModel<NewMessageContext> {
  language: string;
  specialties: Specialty[] = [];
  selectedSpecialtyValue?: string;
  readonly communicationLanguages = config.supportedLanguages
    .filter(({ cases }) => cases)
    .map(({ id, text }) => ({ id, text }));

  constructor(private readonly services: Needs) {
    super();
    const isOffered = this.communicationLanguages.some(({ id }) => id === texts._language);
    this.language = isOffered ? texts._language : 'en';
  }

  get selectSpecialtyLabel(): string {
    const { length } = this.specialties;
    return length > 1 ? format(texts.multipleSpecialtyLabel, length) : texts.singleSpecialtyLabel;
  }

  get selectedSpecialty(): Specialty | undefined {
    return this.specialties.find(({ id }) => id === this.selectedSpecialtyValue);
  }

  get selectedInfo(): string {
    const phrases = texts.requestLanguage as Record<string, string>;
    return this.selectedSpecialty ? `${this.selectedSpecialty.text}, ${phrases[this.language] ?? ''}` : '';
  }

  /** Returns the price of an answer that isn't urgent. */
  get price(): string {
    const { priceService } = this.services;
    return priceService.getRegularPrice(undefined, priceService.getDefaultCurrency(this.language), this.language);
  }

  load(view: ViewEntry | undefined, { availableSpecialties = [], specialty }: NewMessageContext): void {
    this.specialties = availableSpecialties
      .flatMap((code) => describe(code) ?? [])
      .sort((one, other) => compareTexts(one.text, other.text));
    // Selects the only specialty. If there are several, restores the choice of a patient who comes back to this step.
    const [first, ...others] = this.specialties;
    this.selectedSpecialtyValue = others.length ? (specialty ? String(specialty) : undefined) : first?.id;
    this.services.viewService.navigateToView(view!, this);
  }

  onStartConsultation(): void {
    const { language, selectedSpecialty } = this;
    if (!selectedSpecialty) {
      void this.services.dialogs.showMessage(texts.selectSpecialtyMessage);
      return;
    }
    const { patientKey: patientSpecialty, text: specialtyText, value: specialty } = selectedSpecialty;
    this.trigger('done', { result: { language, specialty, specialtyText, patientSpecialty } });
  }

  /** Opens the page about the service's doctors. Patients can say there which specialties they miss. */
  openFeedback(): void {
    this.services.links.openLink(config.clientConfig.ourDoctorsLink());
  }

  onNavigateBack(): void {
    this.trigger('view_closed', {});
  }
}

function describe(code: SpecialtyCode): Specialty | undefined {
  const item = nomenclature.specialty.find(({ value }) => `${value}` === `${code}`);
  if (!item) return;
  const patientKey = (item as { patientKey?: string }).patientKey ?? item.key;
  const text = item.text || (texts as object as Record<string, string>)[patientKey ?? ''] || '';
  return { id: `${code}`, text, value: item.value, patientKey };
}
