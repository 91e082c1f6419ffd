import { parseDate, scheduledDatesHelper, texts } from '../../localization';
import type { Services } from '../../shell/services';
import { RawService } from '../../toolkit';
import type { DoctorRecord } from '../model/doctor-record';
import { DataVisibility, type Share } from '../model/share';

interface VisibilityOption {
  id: DataVisibility;
  text: string;
}

/** What one doctor may see, as the screen shows it. */
export interface SharingChoices {
  profileVisible: boolean;
  visibilityOptions: VisibilityOption[];
  selectedVisbilityOption: VisibilityOption | null;
  /** null: open */
  startDate: Date | null;
  endDate: Date | null;
  datepickerHidden: boolean;
}

export interface ShareChange {
  /** missing: not connected yet */
  shareId?: string;
  doctor?: DoctorRecord;
  updateData: Partial<Share>;
}

/** The view model that holds the choices. What the patient changes is `set` there, so that it hears of it. */
interface Owner extends SharingChoices {
  doctor?: DoctorRecord;
  bind(event: 'change', handler: (change: { field: string }) => void): unknown;
  trigger(event: 'shareChange', change: ShareChange): void;
}

/** Lets the patient choose what a doctor sees, and says so with "shareChange". Saving is up to others. */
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

  /** Shows what is stored. A conversation opens its doctor with the record that it has read, which may be older than the
   *  last choice. */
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

  /** A day alone begins no sharing: another device may have ended it. */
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
