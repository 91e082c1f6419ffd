import { vi } from 'vitest';
import { effectScope } from 'vue';
import { calendar } from '../../../localization';
import { fakeServices } from '../../../shell/fake-services';
import { AppState } from '../../../shell/hooks/app-state';
import { createRestServices } from '../../../shell/requests/create-rest-services';
import { RequestError } from '../../../shell/requests/request-error';
import type { RequestOptions } from '../../../shell/requests/requests';
import { ServiceClock } from '../../../shell/requests/service-clock';
import type { Services } from '../../../shell/services';
import { ActiveProfileService } from '../../../shell/storage/active-profile-service';
import { CacheService } from '../../../shell/storage/cache-service';
import { FakeStorage } from '../../../shell/storage/fake-storage';
import { StorageService } from '../../../shell/storage/storage-service';
import type { HistoryAction } from '../../model/history';
import type { Treatment, TreatmentItem } from '../../model/treatment';
import type { TreatmentDatesViewModel } from '../../treatments/creator/treatment-dates-view-model';
import { TreatmentModule } from '../../treatments/treatment-module';
import { TreatmentRecords } from '../../treatments/treatment-records';
import { RemindersMainViewModel } from '../main/reminders-main-view-model';
import { ReminderService } from '../reminder-service';

export type Place = 'Europe/Sofia' | 'America/New_York' | 'Europe/Istanbul' | 'Pacific/Auckland';

/** Simulated service with one medicine. */
export class PlayedService {
  /** Fate of the next change. "away": the request gets lost, so the change isn't stored. "lost": the change is stored,
   *  but the reply gets lost. "dying": the same as "lost", and after that no further request reaches the service. */
  fate: 'stored' | 'lost' | 'away' | 'dying' = 'stored';
  /** true: no request reaches the service */
  isDown = false;
  /** The medicine's `scheduledTimes` after each change of them, as text. The latest are first. */
  readonly hours: string[] = [];
  /** events of doses that were taken, the latest first */
  readonly #history: HistoryAction[] = [];

  constructor(
    public now: number,
    readonly treatment: Treatment,
  ) {}

  get item(): TreatmentItem {
    return this.treatment.items[0]!;
  }

  get #taken(): number {
    return this.item.pastTimes!.filter(({ isSkipped }) => !isSkipped).length;
  }

  answer(path: string, { body, method }: RequestOptions): unknown {
    if (this.isDown) throw new RequestError('offline', 0);
    const [operation, , filter] = path.split('/').map(decodeURIComponent);
    if (operation === 'action') return this.#history.filter(({ date }) => date > JSON.parse(filter!).date.$gt);
    if (method === 'GET') return structuredClone([this.treatment]);
    const { fate } = this;
    this.fate = 'stored';
    if (fate === 'away') throw new RequestError('offline', 0);
    const before = this.#taken;
    const date = new Date(this.now).toISOString();
    Object.assign(this.item, structuredClone(body), { dateUpdated: date });
    const details = { treatmentItemName: this.item.name };
    if (this.#taken > before) this.#history.unshift({ type: 120, date, details });
    const hours = String(this.item.scheduledTimes);
    if (hours !== this.hours[0]) this.hours.unshift(hours);
    this.isDown = fate === 'dying';
    if (fate === 'lost' || fate === 'dying') throw new RequestError('gateway', 504);
    return structuredClone(this.item);
  }
}

const MINUTE = 60_000;

/** Simulated phone or computer of the patient, with its own time zone, clock and storage. */
export class PlayedDevice {
  /** clock skew in milliseconds */
  wrongBy = 0;
  /** form for the dates of the medicine, while it is open */
  form?: TreatmentDatesViewModel;
  /** the patient's reply to each question of the application: true for "yes" */
  says = true;
  /** messages and questions that the patient has seen */
  readonly said: string[] = [];
  readonly #storage = new FakeStorage();
  readonly #clock = new ServiceClock();
  #everyMinute: (() => void)[] = [];
  #later: (() => void)[] = [];
  #scope = effectScope(true);
  #services!: Services;
  #list!: RemindersMainViewModel;
  #module!: TreatmentModule;

  constructor(
    readonly name: string,
    public place: Place,
    private readonly service: PlayedService,
  ) {}

  /** Runs `work` with the time zone, clock and storage of this device, and waits until everything is done. */
  async use<Result>(work: () => Result | Promise<Result>): Promise<Result> {
    if (process.env.TZ !== this.place) process.env.TZ = this.place;
    vi.setSystemTime(this.service.now + this.wrongBy);
    calendar.now = () => this.#clock.now();
    calendar.update();
    vi.stubGlobal('localStorage', this.#storage);
    vi.stubGlobal('sessionStorage', this.#storage);
    vi.stubGlobal('setInterval', (work: () => void) => this.#everyMinute.push(work));
    vi.stubGlobal('clearInterval', () => {});
    // Time-outs below a minute end immediately. Longer ones end when the method `wait` of this device is called.
    const wait = (work: () => void, time = 0) => (time < MINUTE ? setImmediate(work) : this.#later.push(work));
    vi.stubGlobal('setTimeout', wait);
    const result = await this.#scope.run(work);
    await new Promise((resolve) => setImmediate(resolve));
    return result as Result;
  }

  open = (): Promise<void> =>
    this.use(async () => {
      const { service } = this;
      const ajax = async (url: string, options: RequestOptions = {}) => {
        const headers = new Headers({ Date: new Date(service.now).toUTCString() });
        this.#clock.hear({ headers } as Response);
        return service.answer(url, options);
      };
      const requests = { ajax: ajax as never, apiUrl: (path: string) => path as never };
      const read = async () => {
        this.#services.user.data = { activeTreatments: ajax('', { method: 'GET' }) as Promise<Treatment[]> };
        return 'taken' as const;
      };
      const services = fakeServices({
        appState: new AppState(),
        conditionRecords: { bind: () => () => {} },
        dialogs: {
          checkForOffline: () => false,
          showConfirmWithOptions: async ({ message }) => {
            this.said.push(message);
            return this.says;
          },
          showMessage: async (text) => void this.said.push(String(text)),
        },
        loadingTool: { guardSlowSave: (work) => work, tell: () => {}, tellSaved: () => {} },
        navigation: { goBack: () => this.#closeForm() },
        page: { storage: this.#storage },
        pageLife: { takeNews: read, catchUp: async () => void (await read()) },
        requests,
        serviceClock: this.#clock,
        site: { isOnLine: () => true },
        user: { id: 'u1', dates: {}, canWrite: true },
        viewService: {
          getCurrentViewModel: () => this.#list,
          leave: () => this.#closeForm(),
          navigateToView: ((_view: unknown, form: TreatmentDatesViewModel) => {
            this.form = form;
          }) as never,
        },
      });
      this.#services = services;
      services.appState.isRunning = true;
      services.server = createRestServices({ requests });
      services.activeProfileService = new ActiveProfileService(services);
      services.storageService = new StorageService(services);
      services.cacheService = new CacheService(services);
      services.treatmentRecords = new TreatmentRecords(services);
      services.reminderService = new ReminderService(services);
      this.#module = new TreatmentModule(services);
      await this.refresh();
      this.#list = new RemindersMainViewModel(services, () => {});
    });

  #closeForm(): boolean {
    this.form = undefined;
    return true;
  }

  /** Closes the page, which also ends its services. */
  close(): void {
    this.#list.dispose();
    this.#scope.stop();
  }

  get #item(): TreatmentItem {
    return this.#services.treatmentRecords.active.items[0]!.items[0]!;
  }

  /** Number of changes of the medicine's hours that this device hasn't read yet. `service.hours` lists all hours that
   *  the medicine has had, the newest first, so the position of this device's hours is that number. */
  get age(): number {
    return this.service.hours.indexOf(String(this.#item.scheduledTimes));
  }

  /** Simulates a return to the window: reads the records again, and sends answers that are still waiting. */
  refresh = (): Promise<void> =>
    this.use(async () => {
      await this.#services.pageLife.takeNews();
      await this.#services.treatmentRecords.active.refresh();
      await this.#services.reminderService.sendUnsent();
    });

  /** Simulates a minute with the window in front: runs all timers. */
  wait = (): Promise<void> =>
    this.use(() => {
      for (const work of [...this.#later.splice(0), ...this.#everyMinute]) work();
    });

  /** resolves with the planned times of the open doses until a week from now, in milliseconds */
  asked = (): Promise<number[]> =>
    this.use(() => this.#services.reminderService.doses.map(({ date }) => date.getTime()));

  /** Resolves with the planned times of the open doses until two weeks from now, because `dosesAt` looks a week beyond
   *  `inAWeek`. */
  later = (): Promise<number[]> =>
    this.use(() => {
      const inAWeek = new Date(calendar.now().getTime() + 7 * 86_400_000);
      return this.#services.reminderService.dosesAt(inAWeek).map(({ date }) => date.getTime());
    });

  /** resolves with the times of doses that are shown as overdue */
  late = (): Promise<number[]> =>
    this.use(() => {
      const list = this.#list;
      const doses = [...list.todosSkipped, ...list.todosRecent].filter((dose) => list.isLate(dose));
      return doses.map(({ date }) => date.getTime());
    });

  /** Answers the dose that is planned at `time`. */
  answer = (time: number, isSkipped: boolean): Promise<void> =>
    this.use(async () => {
      const dose = this.#services.reminderService.doses.find(({ date }) => date.getTime() === time)!;
      await (isSkipped ? this.#list.skip(dose) : this.#list.take(dose));
    });

  openForm = (): Promise<void> =>
    this.use(() => this.#module.creatorService.setDates({ ...this.#item, treatmentId: 't1' }));

  /** Resolves with whether the form was saved and closed. */
  saveForm = async (): Promise<boolean> => {
    await this.use(() => this.form!.onDone());
    return !this.form;
  };
}
