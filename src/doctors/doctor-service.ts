import { texts } from '../localization';
import { checkIsGroupChat } from '../messages';
import type { DoctorPrepayment } from '../payments';
import { InOrder } from '../shell/requests/in-order';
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
  /** The list has changed already. A list that was read anew isn't announced. */
  sourceDoctorsChanged: { action: 'itemadd' | 'itemchange' | 'itemdelete'; item: DoctorRecord };
}

declare module '../shell/services' {
  interface Services {
    doctorService: DoctorService;
  }
}

/** The service's own doctors, who take cases. */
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

/** Makes doctors of connections and of the directory's entries, and owns the list of the patient's own. Records and lists
 *  are replaced, never changed. */
export class DoctorService extends RawService<DoctorEvents> {
  /** the patient's doctors; none before the first read */
  sourceDoctors?: DoctorRecord[];
  doctorsValid = true;
  #read?: Promise<DoctorRecord[]>;
  readonly #connecting = new InOrder();

  constructor(private readonly services: Needs) {
    super();
  }

  async getDoctors(): Promise<DoctorRecord[]> {
    if (this.sourceDoctors && this.doctorsValid) return this.sourceDoctors;
    this.#read ??= this.#readDoctors().finally(() => {
      this.#read = undefined;
    });
    return this.#read;
  }

  /** The next `getDoctors` reads again. */
  invalidateDoctors(): void {
    this.doctorsValid = false;
  }

  /** Looks in the loaded list only. */
  findDoctor(shareId: string): DoctorRecord | undefined {
    return this.sourceDoctors?.find((doctor) => isSame(doctor.shareId, shareId));
  }

  /** The connection of the account holder, or of a family member. */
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

  /** Nothing for a connection without a doctor. */
  prepareDoctorDetails(share: Share): DoctorRecord | undefined {
    if (!share.associatedDoctor) return;
    const { activeProfileService, prepaymentDefinition, subscriptionDefinition, voucherService } = this.services;
    const doctor = describeDoctor(share, share.associatedDoctor, activeProfileService.hasFamilyMembers());
    // Each of these reads what the one before has decided.
    if (voucherService.IsVoucherAccepted(share.associatedDoctor.doctorAcceptedVouchers)) {
      doctor.patientVoucherAccepted = true;
      doctor.doctorPaymentProvider = 'vemoravoucher';
    }
    prepaymentDefinition.setPrepaymentDef(doctor);
    subscriptionDefinition.setSubscriptionDef(doctor);
    // Whoever is paid first has agreed.
    if (doctor.isPendingPrepayment) doctor.connectApproval = false;
    const days = doctor.prepaymentDef?.followupDays;
    if (days) doctor.followupDaysText = followupDaysText(days);
    return doctor;
  }

  /** A doctor of the directory, to whom the patient isn't connected. */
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

  /** The conversation that the patient already has with a doctor, if any. */
  getShareByDoctor({ doctorId, name }: Pick<DoctorRecord, 'doctorId' | 'name'>): Promise<{ share?: StoredShare }> {
    return this.services.requests.postJSON('getShareByDoctor/', { doctorId, doctorName: name });
  }

  async readDoctorViewInfoByCode(code: string): Promise<{ doctor?: DoctorRecord; previewShareId?: string }> {
    const doctor = await this.readDoctorByCode(code);
    if (!doctor) return {};
    const { share } = await this.getShareByDoctor(doctor);
    // Whoever waits to be accepted has no conversation yet. The doctor's page says that they have asked.
    const isWaiting = share?.associatedDoctor?.status === DoctorStatus.Waiting && !this.isDoctorThread(share);
    return isWaiting ? { doctor: this.#take(share) } : { doctor, previewShareId: share?._id };
  }

  /** Connects the patient with a doctor. `fields` lie over those of the record's share. A delayed connection begins with
   *  the first message or payment: who only looks finds no new doctor in their lists. */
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

  /** The doctors of a clinic, connected or not. */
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

  /** Asks a doctor to accept the patient. */
  async saveNewDoctor({ originalShare }: DoctorRecord, name: string, message: string): Promise<DoctorRecord> {
    // A copy: after a failure the record must not look as if it had been sent.
    const associatedDoctor = { ...originalShare.associatedDoctor, name, message, status: DoctorStatus.Waiting };
    const share = await this.services.shareService.saveNewShare({ ...originalShare, associatedDoctor });
    return this.#refresh(share) ?? this.prepareDoctorDetails(share)!;
  }

  async updateDoctor(shareId: string, fields: Partial<Share>): Promise<DoctorRecord | undefined> {
    return this.#refresh(await this.services.shareService.updateShare(shareId, fields));
  }

  /** Says so itself when the conversation can't be deleted. */
  async deleteDoctor(doctor: DoctorRecord): Promise<void> {
    const { dialogs, shareService } = this.services;
    try {
      await shareService.deleteShare(doctor.shareId!);
    } catch (error) {
      void dialogs.showMessage(error);
      return;
    }
    this.sourceDoctors = this.sourceDoctors?.filter(({ shareId }) => !isSame(shareId, doctor.shareId));
    // Conversations listen, and they also have doctors whom this list lacks, such as that of a case.
    this.trigger('sourceDoctorsChanged', { action: 'itemdelete', item: doctor });
  }

  isDoctorAlreadyAdded({ doctorId }: Pick<DoctorRecord, 'doctorId'>): boolean {
    return Boolean(this.sourceDoctors?.some((doctor) => isSame(doctor.doctorId, doctorId)));
  }

  /** Whether the connection is shown among the conversations. */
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
    this.doctorsValid = true;
    try {
      const shares = await this.services.shareService.getShares();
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

  /** Takes a connection that the server has answered. */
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
