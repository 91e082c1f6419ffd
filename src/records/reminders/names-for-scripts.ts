import { calendar } from '../../localization';
import type { Services } from '../../shell/services';
import type { TreatmentItem, TreatmentPastTime } from '../model/treatment';
import { findAnswers } from '../treatments/open-doses';
import { dueTimes } from '../treatments/recurrence';
import { answerTo, type Dose } from './doses';
import { ReminderViews } from './views';

/** Item with its open doses. */
interface ItemTodos {
  item: Dose['item'] & { treatmentId: string };
  todos: Pick<Dose, 'date'>[];
}

/** Groups open doses by the id of their treatment, and then by the id of their item. */
function todosOf(doses: Dose[]): Record<string, Record<string, ItemTodos>> {
  const todos: Record<string, Record<string, ItemTodos>> = {};
  for (const { date, item, treatmentId } of doses) {
    todos[treatmentId] ??= {};
    todos[treatmentId][item._id] ??= { item: { ...item, treatmentId }, todos: [] };
    todos[treatmentId][item._id]!.todos.push({ date });
  }
  return todos;
}

const recurrenceCalculator = {
  /** returns the open doses of a schedule until a week from now */
  calculate(
    times: readonly (string | Date)[],
    recurrence?: TreatmentItem['recurrence'],
    pastTimes: TreatmentPastTime[] = [],
  ): Pick<Dose, 'date'>[] {
    const scheduledTimes = times.map((time) => new Date(time).toISOString());
    const schedule = { pastTimes, recurrence, scheduledTimes };
    const due = dueTimes(schedule, calendar.now());
    const answers = findAnswers(due, schedule);
    return due.filter((_, index) => !answers[index]).map((time) => ({ date: new Date(time) }));
  },
};

/** Returns the doses to which these answers belong. If two doses have the same time, each answer belongs to a different
 *  one. */
function dosesOf(answers: TreatmentPastTime[], open: Dose[]): Dose[] {
  const left = [...open];
  return answers.flatMap(({ assignedDate }) => {
    const index = left.findIndex(({ date }) => date.getTime() === Date.parse(assignedDate));
    return index < 0 ? [] : left.splice(index, 1);
  });
}

/** Adds to the reminders the functions and properties that only a clinic's scripts use. Also changes `answer`, which
 *  the application uses: if a script has replaced `completeTodo`, `answer` calls the script's function. */
export function publishReminderNames({
  moduleService,
  reminderService,
  treatmentRecords,
  viewService,
}: Services): void {
  const module = moduleService.getModuleByName('reminders')!;
  const answer = reminderService.answer.bind(reminderService);

  async function completeTodo(treatmentId: string, itemId: string, pastTimes: TreatmentPastTime[]): Promise<void> {
    const open = reminderService.doses.filter((dose) => dose.treatmentId === treatmentId && dose.item._id === itemId);
    for (const isSkipped of [false, true])
      await answer(
        dosesOf(
          pastTimes.filter((time) => Boolean(time.isSkipped) === isSkipped),
          open,
        ),
        isSkipped,
      );
  }
  const names = Object.assign(module, {
    completeTodo,
    getActiveTreatments: () => treatmentRecords.active.refresh(),
    isEmptyView: () =>
      !reminderService.hasTreatmentWithSchedules() &&
      [ReminderViews.main, ReminderViews.empty].some(({ viewId }) => viewId === viewService.getCurrentViewId()),
  });
  Object.assign(reminderService, {
    recurrenceCalculator,
    async answer(doses: Dose[], isSkipped: boolean): Promise<void> {
      const [first] = doses;
      if (!first || names.completeTodo === completeTodo) await answer(doses, isSkipped);
      else {
        const pastTimes = doses.map((dose) => answerTo(dose, isSkipped).time);
        await names.completeTodo(first.treatmentId, first.item._id, pastTimes);
      }
    },
    start: () => module.showReminders(),
    calculateTodos: () => todosOf(reminderService.doses),
    updateMainView: () => module.updateReminders(),
  });
  Object.defineProperties(reminderService, {
    todos: { get: () => todosOf(reminderService.doses), configurable: true },
    treatments: { get: () => treatmentRecords.active.items, configurable: true },
  });
}
