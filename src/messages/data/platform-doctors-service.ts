import type { DirectoryDoctor, DoctorRecord, SpecialtyCode } from '../../doctors';
import type { Services } from '../../shell/services';

export interface PlatformDoctors {
  doctors: DoctorRecord[];
  /** Total number of doctors, as the service sends it. It may differ from the length of `doctors`. */
  count: number;
  specialties: SpecialtyCode[];
}

const KEY = 'vemoraDoctorsData';

/** The service's own doctors, who answer cases. */
export class PlatformDoctorsService {
  #data?: PlatformDoctors;
  #read?: Promise<PlatformDoctors>;

  constructor(private readonly services: Pick<Services, 'cacheService' | 'doctorService' | 'requests'>) {}

  /** Resolves with the doctors, or with empty lists if they can't be loaded. Never rejects. */
  getDoctors(): Promise<PlatformDoctors> {
    if (this.#data && this.areDoctorsValid()) return Promise.resolve(this.#data);
    this.#read ??= this.#load().finally(() => {
      this.#read = undefined;
    });
    return this.#read;
  }

  areDoctorsValid(): boolean {
    return Boolean(this.#data) && this.services.cacheService.isObjectValidSafe(KEY);
  }

  async #load(): Promise<PlatformDoctors> {
    type Reply = { doctors: DirectoryDoctor[]; count: number };
    const { cacheService, doctorService, requests } = this.services;
    const reply = await cacheService.getInitialData<Reply | null>(KEY, () => requests.getJSON(KEY), null);
    if (!reply) return { doctors: [], count: 0, specialties: [] };
    const doctors = reply.doctors.map((doctor) => ({
      ...doctorService.createDoctorShare(doctor),
      isVemoraDoctorInfo: true,
    }));
    const specialties = [...new Set(doctors.flatMap(({ specialty = [] }) => specialty))];
    this.#data = { doctors, count: reply.count, specialties };
    return this.#data;
  }
}
