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

  async #ask({ form, id, isRequired }: HomeForm): Promise<void> {
    const { dialogs, navigation, requests, standaloneMedicalFormService } = this.services;
    const key = `home-${id}`;
    const { formAnswers = [] } = await standaloneMedicalFormService.start(key, {
      ...form,
      formType: 'typeform',
      formOptions: { ...form.formOptions, canSkip: !isRequired },
      patientDetails: form.patientDetails ?? { skip: true },
    });
    const answered: { formName: string; formImages: []; formAnswers: FormAnswer[] } = {
      formName: form.formName,
      formImages: [],
      formAnswers,
    };
    try {
      await navigation.guardSlowPromise(requests.postJSON('submitHomeForm', { id, form: answered }));
      this.#goOn();
    } catch {
      await dialogs.showMessage(texts.serverErrorMessage);
      // The answers are still there.
      standaloneMedicalFormService.restore(key);
      void this.#ask({ form, id, type: 'search', isRequired });
    }
  }

  /** The partner's search knows the answers by now. */
  #goOn(): void {
    const { moduleService, ordavioHelper, page } = this.services;
    const { featuresConfig, fixedCountryCode } = config;
    if (page.isNativeShell) moduleService.getModuleByName('calendars')?.reload();
    else if (fixedCountryCode && featuresConfig.ordavioIntegrationEnabled)
      page.openPage(ordavioHelper.getRedirectUrl('', fixedCountryCode));
  }
}
