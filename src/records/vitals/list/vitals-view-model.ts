import { texts } from '../../../localization';
import { type PatientProfile, readPersonShown } from '../../../profile';
import type { Services } from '../../../shell/services';
import { isHidden } from '../../../shell/user/is-hidden';
import { ViewModel } from '../../../toolkit';
import { consts } from '../consts';
import type { VitalName } from '../model/vital';
import { vitals } from '../model/vitals';
import { heightText } from '../rules/height-text';
import { latestOf } from '../rules/latest';
import { withUnit } from '../rules/value-text';

export type VitalRowName = VitalName | 'height';

export interface VitalRow {
  name: VitalRowName;
  title: string;
  /** empty if it was never measured */
  text: string;
  /** day of the reading */
  date?: string;
  lines: number[][];
  min?: number;
  max?: number;
}

/** Order of the rows. The height comes before the body mass index, which is calculated from it. */
const ORDER = (Object.keys(vitals) as VitalName[]).flatMap<VitalRowName>((name) =>
  name === 'bodyMassIndex' ? ['height', name] : [name],
);

function rowOf(name: VitalRowName, record: PatientProfile): VitalRow {
  if (name === 'height') return { name, title: texts.height, text: heightText(record), lines: [] };
  const { unit, value, ...line } = latestOf(vitals[name], record, consts.LAST_N_VITAL_VALUES);
  return { ...line, name, text: value && withUnit(value, unit) };
}

type Needs = Pick<Services, 'moduleService' | 'profileService' | 'user'>;

/** List of all vital signs of the person shown, each with its last reading. */
export class VitalsViewModel extends ViewModel {
  rows: VitalRow[] = [];
  /** true if only the height is missing for the body mass index, and the user can add it */
  isHeightMissing = false;

  private constructor(private readonly services: Needs) {
    super();
    const { profileService } = services;
    const show = () => this.#show(profileService.current);
    show();
    this.track(() => profileService.bind('profileUpdated', show));
    this.track(() => profileService.bind('profilePropertyChanged', show));
  }

  static async load(services: Needs): Promise<VitalsViewModel> {
    await readPersonShown(services);
    return new VitalsViewModel(services);
  }

  /** text in place of a missing value */
  get emptyText(): string {
    return isHidden(this.services.user, 'profile') ? texts.notShared : texts.noData;
  }

  /** Returns whether a row can be opened. The row of the height opens the form for the profile, so it needs the right
   *  to change the profile. */
  canOpen(name: VitalRowName): boolean {
    return name !== 'height' || this.services.user.canWrite;
  }

  open(name: VitalRowName): void {
    if (!this.canOpen(name)) return;
    this.services.moduleService.getModuleByName('vitals')!.openRow(name);
  }

  editProfile(): void {
    void this.services.moduleService.getModuleByName('vitals')!.onGoToEditProfile();
  }

  #show(profile: PatientProfile | null): void {
    const record = profile ?? {};
    this.rows = ORDER.map((name) => rowOf(name, record));
    this.isHeightMissing = this.services.user.canWrite && Boolean(record.weight) && !record.height;
  }
}
