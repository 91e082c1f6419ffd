import { texts } from '../texts';
import type { CodeItem } from './code-lists';
import { getLanguageText } from './language-texts';
import { nomenclature } from './nomenclature';

/** Entry of a code list on the server. */
export interface PropertyTag {
  id: string | number;
  tagValue?: string | number;
  /** text in several languages */
  name: string;
  order: number;
  providerVisible?: boolean;
  customData?: { key?: string };
}

export interface SystemPropertyTags {
  specialistTitle?: PropertyTag[];
  specialistSpecialty?: PropertyTag[];
  specialistSubSpecialty?: PropertyTag[];
  patientGender?: PropertyTag[];
}

/** Replaces built-in code lists by those in the user's settings. */
export class NomenclatureLoader {
  constructor(private readonly user: { customData?: { systemPropertyTags?: SystemPropertyTags } }) {}

  /** Replaces the lists once, before the first module is shown. */
  Initialize(): void {
    if (nomenclature.initializedFromServer) return;
    this.Refresh();
    nomenclature.initializedFromServer = true;
  }

  /** Replaces the lists again after the user's settings have been reloaded. */
  Refresh(): void {
    this.updateNomenclature(this.user.customData?.systemPropertyTags);
  }

  updateNomenclature(tags: SystemPropertyTags | undefined): void {
    if (!tags) return;
    nomenclature.doctorTitle = this.prepareList(tags.specialistTitle);
    nomenclature.specialty = this.prepareList(tags.specialistSpecialty);
    nomenclature.subSpecialty = this.prepareList(tags.specialistSubSpecialty);
    nomenclature.sex = this.prepareList(tags.patientGender);
    nomenclature.initializedFromServer = true;
  }

  prepareList(tags: PropertyTag[] = []): CodeItem[] {
    return [...tags]
      .sort((a, b) => a.order - b.order)
      .map(({ id, tagValue, name, providerVisible, customData }) => ({
        key: customData?.key,
        value: tagValue || id,
        hidden: !providerVisible,
        text: getLanguageText(name, texts._language || 'en'),
        customData,
      }));
  }
}
