import type { FormAnswer, MedicalFormDefinition } from '../../assistant';
import { config } from '../../config';
import { texts } from '../../localization';
import type { Services } from '../../shell/services';

/** Form of a clinic, such as the questions before the search for a doctor. */
export interface HomeForm {
  id: string;
  type: 'search' | (string & {});
  isDefault?: boolean;
  /** true if the patient can't skip the form */
  isRequired?: boolean;
  form: MedicalFormDefinition;
}

/** Functions that are called after the last question of a form. A clinic's scripts can replace them on the module of
 *  the section "calendars". */
export interface FormSteps {
  /** Sends the answers to the service. Resolves with false if that has failed. */
  sendFormData(
    record: HomeForm,
    form: MedicalFormDefinition,
    result?: { formAnswers?: FormAnswer[] },
  ): Promise<boolean>;
  navigateAfterForm(): void;
}

/** Returns the search form with this id. Without an id, returns the default form, or the first one if none is the
 *  default. */
export function chooseSearchForm(forms: HomeForm[], id?: string): HomeForm | undefined {
  const fitting = forms.filter((form) => form.type === 'search' && (!id || form.id === id));
  return fitting.find(({ isDefault }) => isDefault) ?? fitting[0];
}

/** Shows forms with the questions that the service asks before a patient searches for a doctor. */
export class HomeForms {
  #reading?: Promise<HomeForm[]>;

  constructor(private readonly services: Services) {}

  /** Opens the search form with this id, or the default form if there is no id. Does nothing if there is no such
   *  form. */
  async show(id?: string): Promise<void> {
    const { featureParts, navigation } = this.services;
    const reading = Promise.all([this.read(), featureParts.ready('assistant')]);
    await navigation.guardSlowPromise(reading).catch(() => {});
    const [forms] = await reading.catch(() => [[]]);
    const form = chooseSearchForm(forms, id);
    if (form) void this.#ask(form);
  }

  /** Resolves with the forms. The first call requests them, and later calls get the same forms until the page is
   *  closed. If the request fails, the next call requests them again. */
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

  /** Shows the booking partner's search after the patient has sent the form. The patient's answers needn't be passed
   *  on, because the partner gets them from the service. */
  navigateAfterForm(): void {
    const { moduleService, ordavioHelper, page } = this.services;
    const { featuresConfig, fixedCountryCode } = config;
    // In the phone's application, reloads the section "calendars", which then shows the partner's search.
    if (page.isNativeShell) moduleService.getModuleByName('calendars')?.reload();
    // In a browser, opens the partner's search in place of the application. This happens only if the clinic's edition
    // books appointments with the partner and sets `fixedCountryCode`.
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
    // Sending has failed. The form opens again with its answers, so that the patient can send them again.
    standaloneMedicalFormService.restore(key);
    void this.#ask(record);
  }
}
