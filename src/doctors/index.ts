import { defineAsyncComponent } from 'vue';

export type { VemoraDoctor } from './doctor-service';
export type { AssociatedDoctor } from './model/associated-doctor';
export type { DirectoryDoctor } from './model/directory-doctor';
export type { DoctorSearchQuery, DoctorSearchReply, PatientLocationData } from './model/directory-search';
export type {
  AwayMode,
  DoctorAssets,
  DoctorPatientSetting,
  DoctorTitle,
  RatingScore,
  ResponseType,
  SpecialtyCode,
} from './model/doctor-parts';
export type { DoctorRecord } from './model/doctor-record';
export { DoctorStatus } from './model/doctor-status';
export { DataVisibility, type Share, type StoredShare } from './model/share';
export type { InstalledProtocol, ProtocolCatalogEntry } from './protocols/model/installed-protocol';
export { isUnread } from './protocols/model/items';
export { sectionOfProtocol } from './protocols/tab/tab-protocol';
export { protocolViewIds } from './protocols/views';
export { personOf } from './rules/person-of';
export { takesCases } from './rules/takes-cases';
export type { ShareChange } from './sharing/share-component';
export { readDirectory } from './stored-directory';

/** Head of a screen about a doctor. Loaded lazily. */
export const DoctorHead = defineAsyncComponent(() => import('./parts/DoctorHead.vue'));
