import type { FormAnswer, MedicalFormDefinition } from '../../assistant';
import { config } from '../../config';
import { texts } from '../../localization';
import type { Services } from '../../shell/services';

/** A form of the edition's, such as the questions before a search. */
export interface HomeForm {
  id: string;
  type: 'search' | (string & {});
  isDefault?: boolean;
  /** The patient can't leave it out. */
  isRequired?: boolean;
  form: MedicalFormDefinition;
}

/** The ways after the last question. Scripts of editions find them on the section "calendars", and put their own there. */
export interface FormSteps {
  /** Answers false when the service doesn't have the answers. */
  sendFormData(
    record: HomeForm,
    form: MedicalFormDefinition,
    result?: { formAnswers?: FormAnswer[] },
  ): Promise<boolean>;
  navigateAfterForm(): void;
}

/** The one that was asked for, else the usual one, else the first. */
export function chooseSearchForm(forms: HomeForm[], id?: string): HomeForm | undefined {
  const fitting = forms.filter((form) => form.type === 'search' && (!id || form.id === id));
  return fitting.find(({ isDefault }) => isDefault) ?? fitting[0];
}

/** Asks what the service wants to know before the patient looks for somebody. */
export class HomeForms {
  #reading?: Promise<HomeForm[]>;

  constructor(private readonly services: Services) {}

  /** Without a fitting form the patient is asked nothing. Resolves once the form is open. */
  async show(id?: string): Promise<void> {
    const { featureParts, navigation } = this.services;
    const reading = Promise.all([this.read(), featureParts.ready('assistant')]);
    await navigation.guardSlowPromise(reading).catch(() => {});
    const [forms] = await reading.catch(() => [[]]);
    const form = chooseSearchForm(forms, id);
    if (form) void this.#ask(form);
  }

  /** The page reads them once. */
  read(): Promise<HomeForm[]> {
    this.#reading ??= this.services.requests.getJSON<HomeForm[]>(`getHomeForms/${texts._language}`);
    this.#reading.catch(() => {
      this.#reading = undefined;
    });
    return this.#reading;
  }

  async sendFormData(...[{ id }, { formName }, result]: Parameters<FormSteps['sendFormData']>): Promise<boolean> {
    const { dialogs, navigation, requests } = this.services;
    const form = { formName, formImages: [], formAnswers: result?.formAnswers ?? [] };
    try {
      await navigation.guardSlowPromise(requests.postJSON('submitHomeForm', { id, form }));
    } catch (error) {
      await dialogs.showMessage(error);
      return false;
    }
    this.#steps.navigateAfterForm();
    return true;
  }

  /** The partner's search knows the answers by now. */
  navigateAfterForm(): void {
    const { moduleService, ordavioHelper, page } = this.services;
    const { featuresConfig, fixedCountryCode } = config;
    if (page.isNativeShell) moduleService.getModuleByName('calendars')?.reload();
    else if (fixedCountryCode && featuresConfig.ordavioIntegrationEnabled)
      page.openPage(ordavioHelper.getRedirectUrl('', fixedCountryCode));
  }

  get #steps(): FormSteps {
    const section: object = this.services.moduleService.getModuleByName('calendars') ?? {};
    return 'sendFormData' in section ? (section as FormSteps) : this;
  }

  async #ask(record: HomeForm): Promise<void> {
    const { form, id, isRequired } = record;
    const { standaloneMedicalFormService } = this.services;
    const key = `home-${id}`;
    const result = await standaloneMedicalFormService.start(key, {
      ...form,
      formType: 'typeform',
      formOptions: { ...form.formOptions, canSkip: !isRequired },
      patientDetails: form.patientDetails ?? { skip: true },
    });
    if ((await this.#steps.sendFormData(record, form, result)) !== false) return;
    // The answers are still there.
    standaloneMedicalFormService.restore(key);
    void this.#ask(record);
  }
}
