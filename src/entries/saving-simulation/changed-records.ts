/*
 * Picks one kind of change at random, saves it again and again over a bad connection, and checks
 * what the service holds in the end. Each entry of `kinds` brings a way to save a numbered choice
 * and a way to read the result from the service. `ChangedRecords.live` opens one or two windows on
 * the same service and the same storage, so that they can get in each other's way. It sets the
 * fate of the line before each press and gives the last presses a good connection. Only after all
 * delayed work has had time to run does it compare the result.
 */
import { expect, vi } from 'vitest';
import { DoctorService } from '../../doctors/doctor-service';
import { ShareService } from '../../doctors/share-service';
import { RatingService } from '../../messages/cards/rating/rating-service';
import { LabResultsService } from '../../profile/labs/lab-results-service';
import { ProfileService } from '../../profile/profile-service';
import { ReminderService } from '../../records/reminders/reminder-service';
import { dice } from '../../records/reminders/simulation/dice';
import { isConflict, isDenied } from '../../shell/requests/request-error';
import type { RequestOptions } from '../../shell/requests/requests';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { fates, PlayedLine, press } from './played-line';
import { openPage } from './played-page';
import { PlayedService, type Stored } from './played-service';

const STEPS = 8;
/** Longest time in milliseconds that the patient needs to read an error message before pressing again. */
const READING = 3000;
/** Answers about doses that can't be sent are stored on the device and sent again later. After this time in
 *  milliseconds, all of them have been sent, so the simulation can check the result. */
const MINUTES = 10 * 60_000;

class ChangedService extends PlayedService {
  readonly rated: Stored = { _id: 'm1' };

  constructor(private readonly ownLine: PlayedLine) {
    super(ownLine);
    const { condition, profile, treatment } = this.people.martha!;
    // The ids `s1`, `l1` and `i1` must match those that the entries of `kinds` pass to the
    // services. Symptom and lab value start at 0, which no choice uses, because choices count from
    // 1.
    condition.symptoms.push({ _id: 's1', name: 'Pain', severity: '0', isActive: true });
    profile.labResults.push({
      _id: 'l1',
      id: 21,
      name: 'Potassium',
      values: [{ id: 21, value: '0' }],
      dateCreated: '',
    });
    treatment.items.push({ _id: 'i1', name: 'Tablets', isActive: true, pastTimes: [] });
  }

  /**
   * Finds the record that a call changes by the first part of the path: `share/weber` leads to the
   * share whose `_id` is `weber`. Other names, unknown shares and GET calls go to `PlayedService`,
   * except for the message with the rating.
   */
  override async ajax(path: string, options: RequestOptions = {}): Promise<unknown> {
    const [name, id] = path.split('/');
    const changed = {
      connectDoctorForShare: this.shares[0],
      giveRating: this.rated,
      share: this.shares.find(({ _id }) => _id === id),
    }[name!];
    if (path === 'message/one/m1') {
      this.ownLine.read();
      return { ...this.rated };
    }
    if (!changed || options.method === 'GET') return super.ajax(path, options);
    // The line may store a request later, so the body is copied now. Otherwise, changes that the
    // caller makes to its object in the meantime would end up in the record.
    const sent = structuredClone(options.body) as object;
    // Overwrites only the fields that were sent. If the line throws, the caller gets the error
    // instead of the copy below.
    this.ownLine.write(() => void Object.assign(changed, sent));
    return { ...changed };
  }
}

type Page = ReturnType<typeof openPage>;

interface Kind {
  name: string;
  /** Returns a function that saves `choice`. `other` is a second window of the same browser. If the simulation has only
   *  one window, `other` is the same object as `page`. */
  begin(page: Page, other: Page): (choice: number) => Promise<unknown>;
  /**
   * Must return the same type as `wanted`. Choices are numbers, so kinds that save them as text
   * turn them back, because `toEqual` treats '8' and 8 as different.
   */
  stored(service: ChangedService): unknown;
  /** returns what the service must have in the end; by default the last choice */
  wanted?(choices: number[]): unknown;
}

const martha = (service: PlayedService) => service.people.martha!;
/**
 * Uses the number of the dose as the hour in UTC, so dose 3 is at 03:00. With at most 11 choices,
 * all doses stay on one day.
 */
const timeOf = (dose: number) => new Date(Date.UTC(2026, 2, 5, dose)).toISOString();

/** Simulates the browser's locks between windows: each request for a lock waits for the one before. */
function turns() {
  let last: Promise<unknown> = Promise.resolve();
  // The name is ignored, so all locks share one queue.
  const request = (_name: string, work: () => Promise<unknown>) => {
    const result = last.then(work);
    // A failure must not stop the queue, because `last.then(work)` would then skip all later work.
    // The caller still sees the failure, since it gets `result`.
    last = result.catch(() => {});
    return result;
  };
  return { request };
}

const kinds: Kind[] = [
  {
    name: 'what a doctor sees',
    begin: ({ services }) => {
      const shares = new ShareService(services);
      return (choice) => shares.updateShare('weber', { dataVisibilityType: choice as never });
    },
    stored: ({ shares }) => shares[0]!.dataVisibilityType,
  },
  {
    name: 'a connection with a doctor',
    begin: ({ services }) => {
      services.shareService = { getShare: () => undefined } as never;
      const doctors = new DoctorService(services);
      return (choice) =>
        doctors.connectDoctor({ originalShare: { dataVisibilityType: choice } } as never, { delayedConnect: true });
    },
    stored: ({ shares }) => shares[0]!.dataVisibilityType,
  },
  {
    name: 'how bad a symptom is',
    begin:
      ({ services }) =>
      (choice) =>
        services.conditionRecords.symptoms.change('c-martha', 's1', { severity: choice as never }),
    stored: (service) => martha(service).condition.symptoms[0].severity,
  },
  {
    name: 'a lab value',
    begin({ services }) {
      const labs = new LabResultsService(services, { _id: 'p-martha' });
      return (value) => labs.updatePanelValues('l1', { id: 21, value: String(value) }, new Date('2026-03-05'));
    },
    // The record starts with a list in `values`. A list has no `value`, so this is NaN until a
    // save has put a single object there.
    stored: (service) => Number(martha(service).profile.labResults[0].values.value),
  },
  {
    name: 'where mails go',
    begin: ({ services }) => {
      const profile = new ProfileService(services);
      return (choice) => profile.updateParentProfileEntity({ notificationEmail: String(choice) });
    },
    stored: (service) => Number(martha(service).profile.notificationEmail),
  },
  {
    name: 'a medicine that is deleted and then kept after all',
    begin:
      ({ service, services }) =>
      async (choice) => {
        const { items } = services.treatmentRecords;
        // Choices 1 to 3 rename the medicine, choice 4 deletes it, and later choices try to rename
        // it again.
        if (choice === STEPS / 2) return items.remove('t-martha', 'i1');
        const name = String(choice);
        const isKept = await items.change('t-martha', 'i1', { name }).then(
          () => true,
          (error) => {
            if (!isDenied(error)) throw error;
            return false;
          },
        );
        // Notes what the patient was told last. After an error other than a denied change, this
        // line isn't reached, so the note stays as it was and the press counts as failed.
        martha(service).told = isKept ? name : 'gone';
      },
    // Either outcome is right, a kept medicine with the new name or a deleted one, as long as the
    // patient was told the same.
    stored: (service) => (martha(service).treatment.items[0]?.name ?? 'gone') === martha(service).told,
    wanted: () => true,
  },
  {
    name: 'a rating',
    begin: ({ services }) => {
      const thread = { messageService: { updateCachedMessage() {} }, thread: {}, _refreshMessageUI() {} };
      return async (doctorRating) => {
        // A new object for each rating, because the conversation is opened again each time.
        const ratings = new RatingService(thread as never, services);
        ratings.askForAppReview = async () => {};
        const card = { _id: 'm1', doctorRating, originalMessage: {} };
        await ratings.submitRating(card as never);
        // Turns a flag that is present but no longer set into an error, because `live` chooses
        // again only after a rejected promise.
        if ('ratingSending' in card && !card.ratingSending) throw new Error('not rated');
      };
    },
    stored: ({ rated }) => rated.rating,
  },
  {
    name: 'a new medicine whose form was left and filled in anew',
    begin:
      ({ services }) =>
      (hour) =>
        services.treatmentRecords.items
          .add('t-martha', { name: 'Drops', scheduledTimes: [timeOf(hour)], isActive: true }, {})
          .catch((error) => {
            // A conflict is no failure here: the application tells the patient that the medicine is already there.
            if (!isConflict(error)) throw error;
          }),
    // Each press has another hour, so the entries are counted by name. However many presses there
    // were, one entry must be left.
    stored: (service) => martha(service).treatment.items.filter(({ name }: Stored) => name === 'Drops').length,
    wanted: () => 1,
  },
  {
    name: 'doses',
    begin(...pages) {
      const windows = pages.map(({ services }) => ({ services, reminders: new ReminderService(services) }));
      return (dose) => {
        // Odd doses are answered in the second window and even doses in the first, so both write
        // to the same medicine in turn. With a single window, the two reminder services share one
        // page.
        const { reminders, services } = windows[dose % 2]!;
        const [treatment] = services.treatmentRecords.active.items;
        const taken = { treatmentId: 't-martha', item: treatment!.items[0]!, date: new Date(timeOf(dose)), number: 1 };
        return reminders.answer([taken], false);
      };
    },
    stored: (service) =>
      martha(service)
        .treatment.items[0].pastTimes.map((time: Stored) => time.assignedDate)
        .sort(),
    // Every dose must be stored once, even if its press ended with an error. A dose that is stored
    // twice makes the lists differ in length.
    wanted: (choices) => choices.map(timeOf).sort(),
  },
];

/** Simulates a record that is changed several times with a bad connection. */
export class ChangedRecords {
  readonly steps: string[] = [];
  /**
   * Returns a whole number from 0 to `sides` - 1, which `#one` uses as an index.
   */
  readonly #roll: (sides: number) => number;

  constructor(seed: number) {
    this.#roll = dice(seed);
  }

  async live(): Promise<void> {
    const kind = this.#one(kinds);
    this.steps.push(kind.name);
    const line = new PlayedLine(this.#roll);
    const service = new ChangedService(line);
    const storage = new FakeStorage();
    const open = async () => {
      const page = openPage(service, async (error) => void this.steps.push(`reads: ${error}`), storage);
      const { activeProfileService, conditionRecords, treatmentRecords } = page.services;
      activeProfileService.setId('martha');
      await Promise.all([conditionRecords.active.refresh(), treatmentRecords.active.refresh()]);
      return page;
    };
    const page = await open();
    // A second window is opened only if the browser has locks. Otherwise, `navigator.locks` is
    // undefined and `begin` gets the same page twice.
    const locks = this.#roll(2) ? turns() : undefined;
    vi.stubGlobal('navigator', { locks });
    const change = kind.begin(page, locks ? await open() : page);
    const choices: number[] = [];
    for (let isDone = false; choices.length < STEPS || !isDone; ) {
      // The last simulated step and all later ones have a good connection. So the change must succeed after a few more
      // tries.
      expect(choices.length).toBeLessThan(STEPS + 3);
      // Choices 1 to 7 get a random fate, and requests are stored from choice 8 on. If choice 8
      // still fails, up to three more follow, and the check above stops the twelfth.
      line.fate = choices.length < STEPS - 1 ? this.#one(fates.filter((fate) => fate !== 'refused')) : 'stored';
      choices.push(choices.length + 1);
      this.steps.push(`chooses ${choices.length}: ${line.fate}`);
      isDone = await press(change(choices.length)).then(
        () => true,
        (error) => {
          this.steps.push(`reads: ${error}`);
          return false;
        },
      );
      await vi.advanceTimersByTimeAsync(this.#roll(READING));
    }
    await vi.advanceTimersByTimeAsync(MINUTES);
    expect(kind.stored(service)).toEqual(kind.wanted?.(choices) ?? choices.at(-1));
  }

  #one<Item>(items: readonly Item[]): Item {
    return items[this.#roll(items.length)]!;
  }
}
