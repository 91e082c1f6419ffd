import { compareTexts, scheduledDatesHelper, texts } from '../../localization';
import { unreadText } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { plainCopy, type SheetAction, ViewModel } from '../../toolkit';
import type { DoctorViewMode } from '../details/doctor-details';
import type { DoctorRecord } from '../model/doctor-record';
import { filterDoctors, specialtiesOf } from './filter-doctors';

interface HospitalEvents {
  doctorClick: { doctor: DoctorRecord };
  deleteDoctor: { doctor: DoctorRecord };
}

/** View model of a clinic and its doctors. `DoctorsBindingService` handles its events. */
export class HospitalDetailsViewModel extends ViewModel<HospitalEvents> {
  readonly doctorActions: SheetAction[] = [{ id: 'Delete', text: texts.delete, cssClass: 'alert-text' }];
  /** Number of doctors up to which the list has no filters, because a short list is faster to read than to search. */
  readonly unfilteredListLen = 10;
  viewMode?: DoctorViewMode;
  doctor!: DoctorRecord;
  /** the selected tab: 0 for the list of doctors, 1 for the clinic's description */
  selectedTab = 0;
  allDoctors: DoctorRecord[] = [];
  allSpecialties: string[] = [];
  selectedSpecialty: string = texts.allSpecialties;
  searchText = '';
  isLoaded = false;
  /** error message if the doctors could not be read */
  problem = '';

  constructor(
    private readonly services: Pick<Services, 'doctorService' | 'links'>,
    doctor: DoctorRecord,
  ) {
    super();
    this.updateView(doctor);
  }

  get doctorsTabVisible(): boolean {
    return this.selectedTab === 0;
  }

  get aboutTabVisible(): boolean {
    return this.selectedTab === 1;
  }

  get allowDelete(): boolean {
    return Boolean(this.doctor.shareId) && this.viewMode !== 'foundVerifiedDoctorMode';
  }

  get statusChangeDate(): string {
    const { dateCreated, dateStatusUpdated } = this.doctor;
    return scheduledDatesHelper.formatLongDate(dateStatusUpdated ?? dateCreated ?? null);
  }

  get showFilter(): boolean {
    return this.allDoctors.length > this.unfilteredListLen;
  }

  get hasSpecialtyFilter(): boolean {
    return this.selectedSpecialty !== texts.allSpecialties;
  }

  get hospitalDoctors(): DoctorRecord[] {
    return filterDoctors(this.allDoctors, this.hasSpecialtyFilter ? this.selectedSpecialty : '', this.searchText);
  }

  setOptions({ viewMode }: { viewMode?: DoctorViewMode }): void {
    if (viewMode) this.viewMode = viewMode;
  }

  /** Sets the clinic to show. Its doctors are read by `load`, which must be called afterwards. */
  updateView(doctor: DoctorRecord): void {
    this.doctor = doctor;
    this.allDoctors = [];
    this.isLoaded = false;
  }

  async load(): Promise<void> {
    const { doctorId } = this.doctor;
    this.problem = '';
    try {
      this.showDoctors(await this.services.doctorService.getHospitalDoctors({ doctorId, hideErrorMessage: true }));
    } catch (error) {
      this.problem = unreadText(error);
    }
  }

  showDoctors(doctors: DoctorRecord[]): void {
    this.allDoctors = [...doctors].sort((one, other) => compareTexts(one.name ?? '', other.name ?? ''));
    this.allSpecialties = [texts.allSpecialties, ...[...new Set(doctors.flatMap(specialtiesOf))].sort()];
    this.isLoaded = true;
  }

  onChangeHospitalTab(index: number): void {
    this.selectedTab = index;
  }

  clearSearchText(): void {
    this.searchText = '';
  }

  onHospitalDoctorSelected(doctor: DoctorRecord): void {
    this.trigger('doctorClick', { doctor: plainCopy(doctor) });
  }

  onDoctorAction({ id }: SheetAction): void {
    if (id === 'Delete') this.trigger('deleteDoctor', { doctor: plainCopy(this.doctor) });
  }

  openHospitalWebsite(): void {
    this.services.links.openWrittenLink(this.doctor.website!);
  }
}
