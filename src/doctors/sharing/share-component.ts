import { parseDate, scheduledDatesHelper, texts } from '../../localization';
import type { Services } from '../../shell/services';
import { RawService } from '../../toolkit';
import type { DoctorRecord } from '../model/doctor-record';
import { DataVisibility, type Share } from '../model/share';

interface VisibilityOption {
  id: DataVisibility;
  text: string;
}

/** Choices of what a doctor can see, as the screen shows them. */
export interface SharingChoices {
  profileVisible: boolean;
  visibilityOptions: VisibilityOption[];
  selectedVisbilityOption: VisibilityOption | null;
  /** `startDate` and `endDate` limit the period whose data is shared. If one of them is null, the period is open on
   *  that side. */
  startDate: Date | null;
  endDate: Date | null;
  datepickerHidden: boolean;
}

export interface ShareChange {
  /** id of the connection; missing if the patient isn't connected */
  shareId?: string;
  doctor?: DoctorRecord;
  updateData: Partial<Share>;
}

/** View model of the screen. The screen has to set a patient's choice with the view model's `set()`, because only
 *  `set()` triggers the event "change", after which the choice is stored. An assignment with `=` changes the screen,
 *  but stores nothing. */
interface Owner extends SharingChoices {
  doctor?: DoctorRecord;
  bind(event: 'change', handler: (change: { field: string }) => void): unknown;
  trigger(event: 'shareChange', change: ShareChange): void;
}

/** Handles the choices of what a doctor can see. For each change, it triggers "shareChange" on the view model, and a
 *  listener stores the change. */
export class ShareComponent extends RawService {
  shareId?: string;

  constructor(
    private readonly services: Pick<Services, 'dialogs' | 'shareService'>,
    private readonly owner: Owner,
  ) {
    super();
    Object.assign(owner, {
      profileVisible: false,
      visibilityOptions: [
        { id: DataVisibility.None, text: texts.doNotShare },
        { id: DataVisibility.All, text: texts.allData },
        { id: DataVisibility.Period, text: texts.specificPeriod },
      ],
      selectedVisbilityOption: null,
      startDate: null,
      endDate: null,
      datepickerHidden: true,
    } satisfies SharingChoices);
    owner.bind('change', ({ field }) => {
      if (field === 'profileVisible') this.#report({ profileVisible: owner.profileVisible });
      else if (field === 'selectedVisbilityOption') this.#changeVisibility();
      else if (field === 'startDate' || field === 'endDate') void this.#changePeriod(field);
    });
  }

  /** Shows the choices that are stored in a connection. `share` may be older than the patient's last choice, so the
   *  record in `shareService` is used if there is one. */
  refresh(share?: Share): void {
    if (!share) return;
    this.shareId = share._id;
    const newest = this.services.shareService.getShare(share._id ?? '') ?? share;
    const { dataVisibilityType, endDate, profileVisible, startDate } = newest;
    Object.assign(this.owner, {
      profileVisible: Boolean(profileVisible),
      selectedVisbilityOption: this.owner.visibilityOptions.find(({ id }) => id === dataVisibilityType) ?? null,
      startDate: parseDate(startDate),
      endDate: parseDate(endDate),
      datepickerHidden: dataVisibilityType !== DataVisibility.Period,
    });
  }

  #changeVisibility(): void {
    const { owner } = this;
    const isPeriod = owner.selectedVisbilityOption?.id === DataVisibility.Period;
    owner.datepickerHidden = !isPeriod;
    owner.startDate = isPeriod ? scheduledDatesHelper.getFirstDayOfMonth() : null;
    owner.endDate = null;
    this.#reportVisibility();
  }

  /** Sends only dates to the service, and leaves out `dataVisibilityType`, the field that says whether the patient
   *  shares all data, those of a period, or none. If the request contained that field, it could restart a sharing that
   *  the patient has ended on another device. */
  async #changePeriod(field: 'startDate' | 'endDate'): Promise<void> {
    const { owner, services } = this;
    if (owner.startDate || owner.endDate) {
      this.#report({ [field]: owner[field]?.toISOString() ?? null });
      return;
    }
    owner.startDate = scheduledDatesHelper.getFirstDayOfMonth();
    await services.dialogs.showMessage(texts.shareDatesEmpty);
    this.#report({ startDate: owner.startDate?.toISOString() ?? null, endDate: null });
  }

  #reportVisibility(): void {
    const { endDate, selectedVisbilityOption, startDate } = this.owner;
    if (!selectedVisbilityOption) return;
    this.#report({
      dataVisibilityType: selectedVisbilityOption.id,
      startDate: startDate?.toISOString() ?? null,
      endDate: endDate?.toISOString() ?? null,
    });
  }

  #report(updateData: Partial<Share>): void {
    this.owner.trigger('shareChange', { shareId: this.shareId, doctor: this.owner.doctor, updateData });
  }
}
