/*
 * Builds the extra members that `DoctorDetailsViewModel` copies onto itself in its constructor.
 * They are closures over that page and read its doctor when they are called, so they follow a
 * later change of doctor.
 */
import { awayStateOf, getAvailableDate } from '../../messages';
import type { Services } from '../../shell/services';
import type { AwayMode } from '../model/doctor-parts';
import type { DoctorRecord } from '../model/doctor-record';
import type { DoctorDetailsEvents, DoctorDetailsViewModel } from './doctor-details-view-model';

/** Members of a doctor's page that only scripts of clinics use. */
export interface DoctorPageNames {
  raisedEvents: Record<string, keyof DoctorDetailsEvents>;
  awayModeService: {
    prepareDoctorAway(awayMode?: AwayMode | null): void;
    getAvailableDate(awayMode?: AwayMode | null): Date | null;
  };
  setOptions(options: Pick<DoctorDetailsViewModel, 'viewMode'>): void;
  prepareRepliesWithinText(doctor: DoctorRecord, isAllowed: boolean): void;
  getOtherName(): string;
  onBack(): void;
}

const events = ['view_closed', 'askQuestion', 'deleteDoctor', 'requestToAddEvent', 'subscribeDoctorEvent'] as const;

export const namesForScripts = (
  page: DoctorDetailsViewModel,
  { navigation }: Pick<Services, 'navigation'>,
): DoctorPageNames => ({
  raisedEvents: Object.fromEntries(events.map((name) => [name, name])),
  awayModeService: {
    prepareDoctorAway: (awayMode) => void Object.assign(page, awayStateOf(awayMode, page.getOtherName())),
    getAvailableDate: (awayMode) => getAvailableDate(awayMode) ?? null,
  },
  // A call without a `viewMode` does nothing, so the mode can't be cleared here. The mode is set
  // first, because `updateDoctorView` reads it to decide which parts are visible.
  setOptions({ viewMode }) {
    if (!viewMode) return;
    page.viewMode = viewMode;
    page.updateDoctorView(page.doctor);
  },
  // Writes straight to the page, so the values last until the next `updateDoctorView` works them
  // out again.
  prepareRepliesWithinText({ repliesWithinText }, isAllowed) {
    Object.assign(page, { repliesWithinText, showRepliesWithin: Boolean(repliesWithinText) && isAllowed });
  },
  getOtherName: () => page.doctor.name,
  onBack: () => navigation.goBack(1),
});
