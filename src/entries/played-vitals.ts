/*
 * Simulates the application around vital signs, so that tests can enter readings and look at what
 * is stored. The records live in a plain object that plays the server: saving changes them in
 * place, and loading returns a copy of the active person's record. Real profile, archive and
 * health store services run on top of fakes for everything else. Tests steer the simulation
 * through the returned state, samples and mocks.
 */
import { vi } from 'vitest';
import type { HealthStore } from '../platform/native-shell/health-store';
import type { PatientProfile } from '../profile';
import { historyAfter } from '../profile/model/value-history';
import { ProfileService } from '../profile/profile-service';
import type { VitalArchiveEntry } from '../records';
import { AddVitalViewModel } from '../records/vitals/add/add-vital-view-model';
import { HealthKitBridge } from '../records/vitals/health-store/health-kit-bridge';
import type { VitalName } from '../records/vitals/model/vital';
import { vitals } from '../records/vitals/model/vitals';
import { VitalArchive } from '../records/vitals/vital-archive';
import { fakeServices } from '../shell/fake-services';
import { AppState } from '../shell/hooks/app-state';
import { FakeStorage } from '../shell/storage/fake-storage';
import { StoredValue } from '../shell/storage/stored-value';

/**
 * Months count from zero, so this is noon on 15 June 2026 in the local time zone.
 */
export const NOW = new Date(2026, 5, 15, 12);
/**
 * With 90, the result is the moment of 10:30 local time, written in UTC.
 */
export const minutesAgo = (minutes: number) => new Date(NOW.getTime() - minutes * 60_000).toISOString();

type Samples = Record<string, (value: number, date?: Date) => void>;

/** Stores changed fields in a profile in the same way as the real service: readings that are replaced are kept in the
 *  profile's history. A reading that is corrected within five minutes isn't kept. */
export function store(record: PatientProfile, fields: Partial<PatientProfile>): PatientProfile {
  // The time of the change comes from the fields if they carry one, otherwise from the clock.
  const time = fields.dateUpdated ? new Date(fields.dateUpdated) : new Date();
  // Must run before the fields are assigned, because it hands over the old value from the record.
  // Fields for which there is no history to write add nothing to the list.
  const histories = Object.keys(fields).flatMap(
    (field) => historyAfter(record, field, record[field as 'weight'], time) ?? [],
  );
  // Changes the given record itself and returns it. Histories are assigned after the fields, so
  // they win over a list of the same name among the fields.
  return Object.assign(record, fields, ...histories.map(({ entries, key }) => ({ [key]: entries })));
}

export function createPatient(martha: PatientProfile = {}) {
  const server: Record<string, PatientProfile> = {
    martha: { _id: 'r1', userId: 'martha', ...martha },
    sofie: {
      _id: 'r2',
      userId: 'sofie',
      parentId: 'martha',
      pulseRate: 90,
      oldPulseRates: [{ oldValue: null, dateChanged: minutesAgo(90) }],
    },
  };
  // The records are keyed by user, but saving names them by `_id`: "r1" finds Martha's. An unknown
  // id makes the save fail.
  const save = async (id: string, fields: Partial<PatientProfile>) =>
    store(Object.values(server).find(({ _id }) => _id === id)!, fields);
  return { save, server, storage: new FakeStorage() };
}

/** Opens a simulated application with the services that vital signs need. */
export function open(martha: PatientProfile = {}, { save, server, storage } = createPatient(martha)) {
  // Code that uses `localStorage` directly shares the storage of the storage service. Passing the
  // same patient to a second call keeps storage and server, like a restart, and `martha` is then
  // ignored.
  vi.stubGlobal('localStorage', storage);
  // Read at each call, so a test can switch to "sofie" or go offline after opening.
  const state = { activeId: 'martha', isOnLine: true };
  const updateOne = vi.fn(save);
  const readArchive = vi.fn(async (): Promise<VitalArchiveEntry[]> => []);
  const samples: Samples = {};
  const healthStore = {
    isAvailable: async () => true,
    requestAccess: vi.fn(async () => {}),
    watch: (type, _unit, onValue) => {
      // Keeps the callback under the short type name: "HKQuantityTypeIdentifierHeartRate" becomes
      // "HeartRate". Calling it plays a new sample.
      samples[type.replace('HKQuantityTypeIdentifier', '')] = onValue;
    },
    save: vi.fn(async () => {}),
    savePressure: vi.fn(async () => {}),
  } satisfies HealthStore;
  const services = fakeServices({
    activeProfileService: {
      getId: () => state.activeId,
      isMainProfileActive: () => state.activeId === 'martha',
      setHasFamilyMembers() {},
    },
    appState: new AppState(),
    cacheService: {
      getFromCache: async () => null,
      restoreToCache: async () => {},
      updateCache: async () => undefined,
    },
    dialogs: { showMessage: vi.fn(async () => {}), showConfirmWithOptions: vi.fn(async () => true) },
    loadingTool: { guardSlowSave: (work) => work, tellSaved: () => {} },
    nativeShell: { device: { system: 'ios' } as never, healthStore },
    navigation: { navigate: vi.fn() },
    page: { isNativeShell: true },
    server: {
      profile: { getAll: async () => [structuredClone(server[state.activeId]!)], updateOne } as never,
      vitalArchive: { getWhere: readArchive } as never,
    },
    site: { isOnLine: () => state.isOnLine },
    storageService: { own: ({ format, name }, part = '') => new StoredValue(storage, name + part, format) },
    user: {
      id: 'martha',
      dates: {},
      customData: {},
      isShare: false,
      canWrite: true,
      getFeatureFlag: async () => undefined,
    },
    viewService: { leave: vi.fn() },
  });
  // These services take the finished object, so they can be added only after it has been created.
  services.profileService = new ProfileService(services);
  services.vitalArchive = new VitalArchive(services);
  services.healthKitBridge = new HealthKitBridge(services);
  const add = async (name: VitalName) => {
    // Loads the profile first, so that the view model starts with the stored readings available.
    await services.profileService.profile();
    return new AddVitalViewModel(services, vitals[name], true);
  };
  const type = async (name: VitalName, ...entries: string[]) => {
    // Each call creates a new view model, fills in the entries as if typed, and saves them by the
    // same method as the button.
    const reading = Object.assign(await add(name), { entries });
    await reading.onVitalAddedTapped();
    return reading;
  };
  return { add, healthStore, readArchive, samples, save, server, services, state, type, updateOne };
}
