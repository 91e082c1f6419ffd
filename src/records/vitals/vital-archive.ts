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

/** A history of the record keeps this many changes; the service keeps the older ones apart. */
const FULL_HISTORY = 1000;

interface Answer {
  /** what was asked: another change of the same person's history makes it old */
  key: string;
  start: Date;
  entries: Promise<HistoryEntry[]>;
}

/** Reads what no longer fits into the record of the person shown. */
export class VitalArchive extends RawService {
  #latest?: Answer;

  constructor(private readonly services: Pick<Services, 'server'>) {
    super();
  }

  /** Whether the record alone lacks readings of the time since `start`. */
  isNeeded(vital: Vital, record: PatientProfile, start: Date): boolean {
    const history = historyOf(vital, record);
    return history.length >= FULL_HISTORY && new Date(history[0]!.dateChanged) >= start;
  }

  /** The whole history since `start`, oldest first. Rejects without a connection. */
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
