/*
 * Turns the cached conversations into rows of prescriptions, newest first. `load` collects one
 * entry for each prescription number from the conversations of the person shown, sorts the entries
 * and makes the rows. A row keeps the id of its message, which is needed to open the prescription.
 * `isLoaded` becomes true only after the rows are in place.
 */
import { personOf } from '../../doctors';
import { formatDate, getLanguageText, parseDate, scheduledDatesHelper } from '../../localization';
import { type Prescription, prescriptionOf } from '../../messages';
import type { Services } from '../../shell/services';
import { personShown } from '../../shell/storage/person-shown';
import { ObservableObject } from '../../toolkit';

declare module '../../shell/services' {
  interface Services {
    prescriptionsViewModel: PrescriptionListViewModel;
  }
}

type Needs = Pick<Services, 'activeProfileService' | 'featureParts' | 'messageController' | 'moduleService' | 'user'>;

interface PrescriptionRow {
  prescriptionNo: string;
  readonly date: string;
  doctorName: string;
  /** name that is shown in place of `doctorName`; only scripts of clinics set it */
  customDoctorName?: string;
  onViewPrescription(): void;
}

/**
 * A date for which `parseDate` gives nothing counts as 0, so such a prescription goes to the end
 * of the list.
 */
const timeOf = ({ date }: Prescription): number => parseDate(date)?.getTime() ?? 0;

/** Prescriptions for the person shown, from the conversations that are stored on the device. */
export class PrescriptionListViewModel extends ObservableObject {
  prescriptions: PrescriptionRow[] = [];
  isLoaded = false;

  constructor(private readonly services: Needs) {
    super();
  }

  async load(): Promise<void> {
    // Has to come first, because `#find` works with the message controller.
    await this.services.featureParts.ready('messages');
    const found = await this.#find();
    this.prescriptions = found
      .sort((one, other) => timeOf(other.prescription) - timeOf(one.prescription))
      .map(({ messageId, prescription }) => this.#rowOf(prescription, messageId));
    this.isLoaded = true;
  }

  async #find(): Promise<{ prescription: Prescription; messageId: string }[]> {
    const { messageController } = this.services;
    const person = personShown(this.services);
    const { messageService } = messageController;
    // Kept by prescription number. An outgoing message only fills a free place, while an incoming
    // one replaces what is there. So a forwarded A and the doctor's A leave the doctor's message,
    // in whichever order they are found.
    const found = new Map<string, { prescription: Prescription; messageId: string }>();
    for (const thread of await messageService.getAllThreads()) {
      if (personOf(thread.originalShare, this.services) !== person) continue;
      for (const message of messageService.getCachedThreadMessages(thread) ?? []) {
        const prescription = prescriptionOf(message);
        const key = String(prescription?.prescriptionNo);
        // Prefers the doctor's message, because the patient may have forwarded the prescription to a pharmacy.
        if (prescription && !(found.has(key) && message.isOutgoing))
          found.set(key, { prescription, messageId: message._id });
      }
    }
    return [...found.values()];
  }

  #rowOf(prescription: Prescription, messageId: string): PrescriptionRow {
    return {
      prescriptionNo: prescription.prescriptionNo,
      // Formatted at each reading, whereas the doctor's name is fixed when the row is made.
      get date() {
        const day = parseDate(prescription.date);
        return day ? formatDate(day, scheduledDatesHelper.FORMAT7) : '';
      },
      doctorName: getLanguageText(prescription.doctorName) ?? '',
      onViewPrescription: () =>
        void this.services.moduleService.getModuleByName('diagnosis')?.showPrescription(prescription, { messageId }),
    };
  }
}
