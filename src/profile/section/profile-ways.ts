import { type ControlEvent, controlOf } from '../../shell/navigation/module-service';
import type { Services } from '../../shell/services';
import type { ProfileRow } from './profile-rows';

/** Names of the functions that open a row, by the name of the row. */
const ways = {
  vitals: 'onVitalsTapped',
  'lab-results': 'onLabResultsTapped',
  images: 'onImagesTapped',
  history: 'onHistoryTapped',
  family: 'onFamilyTapped',
  vouchers: 'onVoucherTapped',
  subscriptions: 'onSubscriptionsLinkTapped',
} as const;

const isNamed = (name: string): name is keyof typeof ways => Object.hasOwn(ways, name);

/** Scripts of clinics call these functions by name, and may replace them. */
export abstract class ProfileWays {
  constructor(protected readonly services: Services) {}

  openRow(row: ProfileRow, press?: Event): void {
    const name = row.category ? 'images' : row.name;
    // Calls the function by its name, because a clinic may have replaced it.
    if (isNamed(name)) void this[ways[name]](press);
    else row.open();
  }

  onSettingsTapped(): void {
    this.services.accountActions.showOptions();
  }

  onSignUpTapped(): void {
    this.services.accountActions.login();
  }

  async onAddFamilyMemberTapped(): Promise<void> {
    await this.services.featureParts.ready('profile');
    this.services.familyService.showAddEditFamilyMember();
  }

  onVitalsTapped(): Promise<void> {
    return this.#open('vitals');
  }

  onLabResultsTapped(): Promise<void> {
    return this.#open('lab-results');
  }

  /** Opens the documents. If each category of documents has a row of its own, the category is in the pressed row's
   *  `data-category`. */
  onImagesTapped(event?: ControlEvent): Promise<void> {
    const category = event && controlOf(event)?.dataset.category;
    return this.#open(category ? `images-${category}` : 'images');
  }

  onHistoryTapped(): Promise<void> {
    return this.#open('history');
  }

  onFamilyTapped(): Promise<void> {
    return this.#open('family');
  }

  onVoucherTapped(): Promise<void> {
    return this.#open('vouchers');
  }

  onSubscriptionsLinkTapped(): Promise<void> {
    return this.#open('subscriptions');
  }

  onConditionTapped(event?: Event): void {
    event?.preventDefault();
    this.services.sectionService.goToSection('condition');
  }

  async #open(name: string): Promise<void> {
    await this.services.featureParts.ready('profile');
    this.services.profileRows.find((row) => row.name === name)?.open();
  }
}
