import type { Services } from '../../shell/services';
import type { Dose } from './doses';
import { ReminderViews } from './views';

/** Of one item: when it is to be taken. */
interface ItemTodos {
  item: Dose['item'] & { treatmentId: string };
  todos: Pick<Dose, 'date'>[];
}

/** What is open, by treatment and item. */
function todosOf(doses: Dose[]): Record<string, Record<string, ItemTodos>> {
  const todos: Record<string, Record<string, ItemTodos>> = {};
  for (const { date, item, treatmentId } of doses) {
    todos[treatmentId] ??= {};
    todos[treatmentId][item._id] ??= { item: { ...item, treatmentId }, todos: [] };
    todos[treatmentId][item._id]!.todos.push({ date });
  }
  return todos;
}

/** What scripts of editions find of the reminders beside what the application calls itself. They follow the treatments
 *  without being told. */
export function publishReminderNames({
  moduleService,
  reminderService,
  treatmentRecords,
  viewService,
}: Services): void {
  const module = moduleService.getModuleByName('reminders')!;
  Object.assign(module, {
    getActiveTreatments: () => treatmentRecords.active.refresh(),
    isEmptyView: () => viewService.getCurrentViewId() === ReminderViews.empty.viewId,
  });
  Object.assign(reminderService, {
    start: () => module.showReminders(),
    calculateTodos: () => todosOf(reminderService.doses),
    updateMainView: () => module.updateReminders(),
  });
  Object.defineProperties(reminderService, {
    todos: { get: () => todosOf(reminderService.doses), configurable: true },
    treatments: { get: () => treatmentRecords.active.items, configurable: true },
  });
}
