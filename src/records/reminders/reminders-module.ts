import { headerMenu } from '../../shell/header-menu';
import type { SectionModule } from '../../shell/navigation/module-service';
import type { Services } from '../../shell/services';
import { type Reminder, RemindersMainViewModel } from './main/reminders-main-view-model';
import { ReminderViewModel } from './reminder/reminder-view-model';
import type { ReminderService } from './reminder-service';
import { ReminderViews } from './views';

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    reminders: RemindersModule;
  }
}

/** Module for reminders. It has no tab of its own: notifications and the list of conditions open it. */
export class RemindersModule implements SectionModule {
  readonly features = ['records'];
  #main?: RemindersMainViewModel;

  constructor(private readonly services: Services) {
    services.reminderService.bind('counted', ({ count }) => this.#showCount(count));
    services.activeProfileService.bind('activeProfileChanged', () => {
      // The list keeps showing doses that were just taken. `begin` removes them, so that the new person doesn't see those
      // of the previous one.
      this.#main?.begin();
      void this.reminderService.updateRemindersCount();
    });
  }

  get reminderService(): ReminderService {
    return this.services.reminderService;
  }

  async prepareDefaultView(done: () => void): Promise<void> {
    await this.showReminders();
    done();
  }

  refresh(): void {
    void this.updateReminders();
  }

  /** Reads the records again and counts the doses. Called for example after a notification, because the schedule may
   *  have changed. */
  async updateReminders(): Promise<void> {
    await this.services.treatmentRecords.active.refresh();
    await this.reminderService.updateRemindersCount();
    void this.reminderService.sendUnsent();
  }

  async updateRemindersCount(): Promise<void> {
    await this.updateReminders();
  }

  async showReminders(): Promise<void> {
    const { navigation, reminderService, sectionService, treatmentRecords, viewService } = this.services;
    const { currentSection } = sectionService;
    const read = treatmentRecords.active.refresh().then(() => reminderService.updateRemindersCount());
    await navigation.guardSlowOpening(read);
    // If the user has opened another section meanwhile, that section stays open.
    if (sectionService.currentSection !== currentSection) return;
    const isEmpty = !reminderService.hasTreatmentWithSchedules() && !treatmentRecords.active.isIncomplete;
    this.#main ??= new RemindersMainViewModel(this.services, (reminder) => this.#showReminder(reminder));
    this.#main.begin();
    viewService.navigateToView(isEmpty ? ReminderViews.empty : ReminderViews.main, this.#main);
  }

  #showReminder(reminder: Reminder): void {
    this.services.viewService.navigateToView(ReminderViews.view, new ReminderViewModel(this.services, reminder));
  }

  #showCount(count: number): void {
    headerMenu()?.updateUnreadTags({ count }, 'conditions');
    this.services.sectionService.setTabStripBadge('condition', count || false);
  }
}
