import type { Services } from '../../shell/services';
import { plainCopy } from '../../toolkit';
import type { FormAnswer, MedicalFormDefinition } from '../model/medical-form';
import type { MedicalFormContext } from './form-context';
import { type FormProgress, MedicalFormSavingService } from './medical-form-saving-service';
import { MedicalFormWizard } from './medical-form-wizard';

/** Runs forms outside of conversations. The caller decides what happens to the answers. */
export class StandaloneMedicalFormService {
  /** Answers of finished forms, by `formKey`. `restore` needs them if the caller couldn't save them. */
  readonly #finished = new Map<string, FormProgress>();

  constructor(private readonly services: Services) {}

  /** Resolves when the user has finished the form, and never if the user leaves it. */
  start(
    formKey: string,
    medicalFormData: MedicalFormDefinition,
    id?: string,
    oldData?: { formAnswers?: FormAnswer[] }[],
    cssClass?: string,
  ): Promise<MedicalFormContext> {
    const progress = new MedicalFormSavingService(this.services, formKey);
    const wizard = new MedicalFormWizard(this.services, progress);
    return new Promise((resolve) => {
      wizard.bind('done', ({ result }) => {
        const context = result as MedicalFormContext;
        wizard.close(context);
        this.#finished.set(formKey, progress.read());
        progress.clear();
        resolve(plainCopy(context));
      });
      wizard.start({ medicalFormData, cssClass, ...(id && { id }), ...(oldData && { oldData }) });
    });
  }

  /** Called if the answers couldn't be saved. The next start of the form then has all of them again. */
  restore(formKey: string): void {
    const progress = this.#finished.get(formKey);
    if (progress) new MedicalFormSavingService(this.services, formKey).restore(progress);
  }
}
