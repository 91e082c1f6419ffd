import { texts } from '../localization';
import { checkIsGroupChat } from '../messages';
import type { DoctorPrepayment } from '../payments';
import { KeyedQueue } from '../shell/requests/keyed-queue';
import type { Services } from '../shell/services';
import { RawService } from '../toolkit';
import type { DirectoryDoctor } from './model/directory-doctor';
import type { DoctorRecord } from './model/doctor-record';
import { DoctorStatus } from './model/doctor-status';
import type { Share, StoredShare } from './model/share';
import { describeDoctor } from './rules/describe-doctor';
import { followupDaysText } from './rules/doctor-texts';
import { newShare } from './rules/new-share';

export interface DoctorEvents {
  /** Triggered after a single doctor was added, changed or deleted, but not after the whole list was read again. */
  sourceDoctorsChanged: { action: 'itemadd' | 'itemchange' | 'itemdelete'; item: DoctorRecord };
}

declare module '../shell/services' {
  interface Services {
    doctorService: DoctorService;
  }
}

/** Placeholder for the service's own doctors as a group, to whom a patient sends a case without choosing a doctor. */
export interface VemoraDoctor {
  shareId: null;
  doctorId: null;
  displayName: string;
  isVemoraDoctor: true;
  profilePic: '';
}

type Needs = Pick<
  Services,
  | 'activeProfileService'
  | 'dialogs'
  | 'prepaymentDefinition'
  | 'reports'
  | 'requests'
  | 'shareService'
  | 'subscriptionDefinition'
  | 'user'
  | 'voucherService'
>;

/** Keeps the list of the patient's doctors. A changed `DoctorRecord` is replaced, never mutated. */
export class DoctorService extends RawService<DoctorEvents> {
  /** the patient's doctors; undefined before the first read */
  sourceDoctors?: DoctorRecord[];
  doctorsValid = true;
  #read?: Promise<DoctorRecord[]>;
  readonly #connecting = new KeyedQueue();

  constructor(private readonly services: Needs) {
    super();
  }

  /** Resolves with the patient's doctors. If they can't be read, the list is empty, because scripts of clinics expect
   *  that. */
  async getDoctors(): Promise<DoctorRecord[]> {
    if (this.sourceDoctors && this.doctorsValid) return this.sourceDoctors;
    this.#read ??= this.#readDoctors().finally(() => {
      this.#read = undefined;
    });
    return this.#read;
  }

  /** Resolves with the patient's doctors. Rejects if they can't be read, so that a failure isn't mistaken for an empty
   *  list. */
  async getKnownDoctors(): Promise<DoctorRecord[]> {
    await this.services.shareService.getKnownShares();
    return this.getDoctors();
  }

  /** Makes the next call of `getDoctors` read the list again. */
  invalidateDoctors(): void {
    this.doctorsValid = false;
  }

  /** Returns the doctor whose connection to the patient has the id `shareId`. Returns undefined if `sourceDoctors`
   *  lacks this doctor or isn't read yet. */
  findDoctor(shareId: string): DoctorRecord | undefined {
    return this.sourceDoctors?.find((doctor) => isSame(doctor.shareId, shareId));
  }

  /** Resolves with the doctor's record if the account holder is connected to the doctor. With `childId`, that family
   *  member must be connected instead. */
  async findConnectedDoctor(doctorId: string, childId = ''): Promise<DoctorRecord | undefined> {
    const doctors = await this.getDoctors().catch((error) => {
      this.services.reports.trackError(error);
      return [];
    });
    return doctors.find(
      (doctor) => isSame(doctor.doctorId, doctorId) && String(doctor.childId ?? '').trim() === String(childId).trim(),
    );
  }

  async readDoctor(shareId: string): Promise<DoctorRecord | undefined> {
    await this.getDoctors();
    return this.findDoctor(shareId) ?? this.refreshDoctor(shareId);
  }

  async refreshDoctor(shareId: string): Promise<DoctorRecord | undefined> {
    return this.#refresh(await this.services.shareService.readShare(shareId));
  }

  /** Returns the doctor record for a connection, or nothing if the connection has no doctor. */
  prepareDoctorDetails(share: Share): DoctorRecord | undefined {
    if (!share.associatedDoctor) return;
    const { activeProfileService, prepaymentDefinition, subscriptionDefinition, voucherService } = this.services;
    const doctor = describeDoctor(share, share.associatedDoctor, activeProfileService.hasFamilyMembers());
    // The subscription comes after voucher and prepayment, because it depends on both.
    if (voucherService.IsVoucherAccepted(share.associatedDoctor.doctorAcceptedVouchers)) {
      doctor.patientVoucherAccepted = true;
      doctor.doctorPaymentProvider = 'vemoravoucher';
    }
    prepaymentDefinition.setPrepaymentDef(doctor);
    subscriptionDefinition.setSubscriptionDef(doctor);
    // A doctor who is paid in advance needn't accept the patient first.
    if (doctor.isPendingPrepayment) doctor.connectApproval = false;
    const days = doctor.prepaymentDef?.followupDays;
    if (days) doctor.followupDaysText = followupDaysText(days);
    return doctor;
  }

  /** Returns the record of a doctor from the directory, to whom the patient isn't connected. */
  createDoctorShare(doctor: DirectoryDoctor): DoctorRecord {
    return this.prepareDoctorDetails(newShare(doctor))!;
  }

  async readDoctorByCode(code: string): Promise<DoctorRecord | undefined> {
    type Found = DirectoryDoctor | { connectedShare: StoredShare } | null;
    const found = await this.services.requests.getJSON<Found>(`findDoctor/${encodeURIComponent(code)}`);
    if (!found) return;
    if (!('connectedShare' in found)) return this.createDoctorShare(found);
    return this.#take(found.connectedShare);
  }

  /** Resolves with the patient's connection to a doctor, if there is one. The doctor may not have accepted it yet. */
  getShareByDoctor({ doctorId, name }: Pick<DoctorRecord, 'doctorId' | 'name'>): Promise<{ share?: StoredShare }> {
    return this.services.requests.postJSON('getShareByDoctor/', { doctorId, doctorName: name });
  }

  async readDoctorViewInfoByCode(code: string): Promise<{ doctor?: DoctorRecord; previewShareId?: string }> {
    const doctor = await this.readDoctorByCode(code);
    if (!doctor) return {};
    const { share } = await this.getShareByDoctor(doctor);
    // While the patient waits to be accepted, there may be no conversation to open. The caller then opens the doctor's
    // page, which shows that the request was sent.
    const isWaiting = share?.associatedDoctor?.status === DoctorStatus.Waiting && !this.isDoctorThread(share);
    return isWaiting ? { doctor: this.#take(share) } : { doctor, previewShareId: share?._id };
  }

  /** Connects the patient to a doctor. With `delayedConnect`, the doctor is listed only after a message or payment. */
  async connectDoctor(
    { originalShare }: DoctorRecord,
    fields: { delayedConnect?: boolean; doctorPrepayment?: Partial<DoctorPrepayment> } = {},
  ): Promise<DoctorRecord> {
    const { requests, shareService } = this.services;
    const connection = { ...originalShare, ...fields };
    const { associatedDoctor, childId } = connection;
    const share = await this.#connecting.do([`${associatedDoctor?.doctorId} ${childId}`], () =>
      requests.postJSON<StoredShare>('connectDoctorForShare', connection),
    );
    const isOnlyPrepared = fields.delayedConnect && !shareService.getShare(share._id);
    return (isOnlyPrepared ? this.prepareDoctorDetails(share) : this.#take(share))!;
  }

  /** Resolves with the doctors of a clinic, including those to whom the patient isn't connected. */
  async getHospitalDoctors({
    doctorId,
    protocol = '',
    hideErrorMessage,
  }: {
    doctorId?: string;
    protocol?: string;
    hideErrorMessage?: boolean;
  }): Promise<DoctorRecord[]> {
    const { dialogs, requests } = this.services;
    try {
      const items = await requests.getJSON<(DirectoryDoctor | StoredShare)[]>(
        `hospitalDoctors/${doctorId}/${protocol}`,
      );
      return items.map((item) => (isShare(item) ? this.prepareDoctorDetails(item)! : this.createDoctorShare(item)));
    } catch (error) {
      if (hideErrorMessage) throw error;
      void dialogs.showMessage(error);
      return [];
    }
  }

  /** Sends a request to a doctor to accept the patient. */
  async saveNewDoctor({ originalShare }: DoctorRecord, name: string, message: string): Promise<DoctorRecord> {
    // Makes a copy: after a failure, the record must not look as if the request had been sent.
    const associatedDoctor = { ...originalShare.associatedDoctor, name, message, status: DoctorStatus.Waiting };
    const share = await this.services.shareService.saveNewShare({ ...originalShare, associatedDoctor });
    return this.#refresh(share) ?? this.prepareDoctorDetails(share)!;
  }

  async updateDoctor(shareId: string, fields: Partial<Share>): Promise<DoctorRecord | undefined> {
    return this.#refresh(await this.services.shareService.updateShare(shareId, fields));
  }

  /** Deletes the conversation with a doctor. If that fails, shows the reason and resolves with false. */
  async deleteDoctor(doctor: DoctorRecord): Promise<boolean> {
    const { dialogs, shareService } = this.services;
    try {
      await shareService.deleteShare(doctor.shareId!);
    } catch (error) {
      void dialogs.showMessage(error);
      return false;
    }
    this.sourceDoctors = this.sourceDoctors?.filter(({ shareId }) => !isSame(shareId, doctor.shareId));
    // The list of conversations needs this event even for a doctor who isn't in `sourceDoctors`.
    this.trigger('sourceDoctorsChanged', { action: 'itemdelete', item: doctor });
    return true;
  }

  isDoctorAlreadyAdded({ doctorId }: Pick<DoctorRecord, 'doctorId'>): boolean {
    return Boolean(this.sourceDoctors?.some((doctor) => isSame(doctor.doctorId, doctorId)));
  }

  /** Returns whether the list of conversations shows this contact (`Share`) of the patient. A doctor who hasn't
   *  accepted the patient yet, or has refused, isn't shown there. */
  isDoctorThread({ associatedDoctor, isCustomRequest, isGroupChat, isVemoraRequest }: Share): boolean {
    if (isVemoraRequest || isCustomRequest || isGroupChat) return true;
    if (!associatedDoctor?.doctorId || associatedDoctor.isHospital) return false;
    const { status } = associatedDoctor;
    return status !== DoctorStatus.Waiting && status !== DoctorStatus.Rejected;
  }

  getVemoraDoctor(): VemoraDoctor {
    const displayName = texts.vemoraDoctorName;
    return { shareId: null, doctorId: null, displayName, isVemoraDoctor: true, profilePic: '' };
  }

  async #readDoctors(): Promise<DoctorRecord[]> {
    const { shareService } = this.services;
    this.doctorsValid = true;
    try {
      const shares = await shareService.getShares();
      if (shareService.problem) this.invalidateDoctors();
      this.sourceDoctors = shares
        .filter((share) => this.#isOwnDoctor(share))
        .map((share) => this.prepareDoctorDetails(share)!);
      return this.sourceDoctors;
    } catch (error) {
      this.doctorsValid = false;
      throw error;
    }
  }

  #isOwnDoctor(share: Share): boolean {
    const { associatedDoctor, isVemoraRequest } = share;
    const isOther = isVemoraRequest || checkIsGroupChat(share, this.services.user.id);
    return !isOther && Boolean(associatedDoctor?.doctorId) && !associatedDoctor?.isVemoraSupport;
  }

  /** Stores a connection that the server has returned, and returns its doctor. */
  #take(share: StoredShare): DoctorRecord | undefined {
    this.services.shareService.addShare(share);
    return this.#refresh(share) ?? this.prepareDoctorDetails(share);
  }

  #refresh(share: StoredShare): DoctorRecord | undefined {
    if (!this.sourceDoctors || !this.#isOwnDoctor(share)) return;
    const item = this.prepareDoctorDetails(share)!;
    const known = this.findDoctor(share._id);
    this.sourceDoctors = known
      ? this.sourceDoctors.map((doctor) => (doctor === known ? item : doctor))
      : [...this.sourceDoctors, item];
    this.trigger('sourceDoctorsChanged', { action: known ? 'itemchange' : 'itemadd', item });
    return item;
  }
}

const isSame = (id: unknown, other: unknown): boolean => id !== undefined && String(id) === String(other);

const isShare = (item: DirectoryDoctor | StoredShare): item is StoredShare =>
  '_id' in item && 'associatedDoctor' in item;
