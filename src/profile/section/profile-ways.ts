import { type ControlEvent, controlOf } from '../../shell/navigation/module-service';
import type { Services } from '../../shell/services';

/** The ways from the profile home by the names that markup and scripts of editions know. Our own screen uses the rows. */
export abstract class ProfileWays {
  constructor(protected readonly services: Services) {}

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

  /** Documents may be divided into several rows. */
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
