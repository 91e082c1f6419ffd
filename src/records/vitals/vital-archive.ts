import type { PatientProfile } from '../../profile';
import type { Services } from '../../shell/services';
import { RawService } from '../../toolkit';
import type { Vital } from './model/vital';
import { type HistoryEntry, historyOf } from './rules/readings';

declare module '../../shell/services' {
  interface Services {
    vitalArchive: VitalArchive;
  }
}

/** Maximum number of old values that a health record contains for each vital sign. The service archives older ones. */
const FULL_HISTORY = 1000;

interface Answer {
  /** identifies the request by the person, the vital sign, and the oldest change that the record contains */
  key: string;
  start: Date;
  entries: Promise<HistoryEntry[]>;
}

/** Reads older readings, which no longer fit into the record of the person shown. */
export class VitalArchive extends RawService {
  #latest?: Answer;

  constructor(private readonly services: Pick<Services, 'server'>) {
    super();
  }

  /** Returns whether the record may lack some readings since `start`, because its history is full. */
  isNeeded(vital: Vital, record: PatientProfile, start: Date): boolean {
    const history = historyOf(vital, record);
    return history.length >= FULL_HISTORY && new Date(history[0]!.dateChanged) >= start;
  }

  /** Resolves with the readings, the oldest first: all since `start`, and possibly some earlier ones. Rejects if the
   *  archive can't be read. */
  async historySince(vital: Vital, record: PatientProfile, start: Date): Promise<HistoryEntry[]> {
    const history = historyOf(vital, record);
    const key = `${record._id} ${vital.archiveType} ${history[0]!.dateChanged}`;
    if (this.#latest?.key !== key || this.#latest.start > start) {
      const answer = { key, start, entries: this.#read(vital, start) };
      this.#latest = answer;
      answer.entries.catch(() => {
        if (this.#latest === answer) this.#latest = undefined;
      });
    }
    return [...(await this.#latest.entries), ...history];
  }

  async #read({ archiveType: type }: Vital, start: Date): Promise<HistoryEntry[]> {
    const filter = { type, date: { $gt: start.toISOString() } };
    const entries = await this.services.server.vitalArchive.getWhere(filter, { sort: { field: 'date', order: 1 } });
    return entries.map(({ date, details }) => ({ ...details, dateChanged: date }));
  }
}
