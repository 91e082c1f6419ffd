/*
 * Turns a list of events into day sections with captions, using words for today and yesterday.
 * Only neighbouring events are grouped, so the input must already be sorted by date, in either
 * direction.
 */
import { formatDate, parseDate, scheduledDatesHelper, texts } from '../../../localization';
import type { HistoryAction } from '../../model/history';
import { type ActionRow, actionRow } from './action-rows';

export interface HistoryDay {
  caption: string;
  rows: ActionRow[];
}

function captionOf(date: Date): string {
  const { areDatesInSameDay, getYesterday, isToday } = scheduledDatesHelper;
  if (isToday(date)) return texts.today;
  return areDatesInSameDay(date, getYesterday()) ? texts.yesterday : formatDate(date, 'd MMMM, yyyy');
}

/** Groups events by day. The order of the events stays the same. */
export function historyDays(actions: readonly HistoryAction[]): HistoryDay[] {
  const days: HistoryDay[] = [];
  for (const action of actions) {
    const row = actionRow(action);
    // Skipped before a section is opened, so a day whose events all lack rows gets no caption.
    if (!row) continue;
    const caption = captionOf(parseDate(action.date)!);
    if (days.at(-1)?.caption !== caption) days.push({ caption, rows: [] });
    days.at(-1)!.rows.push(row);
  }
  return days;
}
