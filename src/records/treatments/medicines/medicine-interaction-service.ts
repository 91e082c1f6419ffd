/*
 * Opens a view of the interactions between the active items, with a function that loads the view's
 * model, so the request is sent only when that function is called.
 */
import { texts } from '../../../localization';
import { listReply } from '../../../shell/requests/list-reply';
import type { Services } from '../../../shell/services';
import type { TreatmentItem } from '../../model/treatment';
import { MedicineInteractionViews } from '../views';
import { MedicineInteractionsViewModel } from './medicine-interactions-view-model';

/** Checks the medicines of a condition for interactions. */
export class MedicineInteractionService {
  constructor(private readonly services: Pick<Services, 'requests' | 'user' | 'viewService'>) {}

  check(items: readonly TreatmentItem[]): void {
    const { requests, user, viewService } = this.services;
    const names = items.filter(({ isActive }) => isActive).map(({ name }) => name);
    viewService.navigateToView(MedicineInteractionViews.showInteractions, async () => {
      // One name can't interact with anything, so no request is sent: of two items with one ended,
      // a single name remains and the view shows the requirement instead.
      if (names.length < 2) return new MedicineInteractionsViewModel([], requirementOf(user));
      const question = { names, language: texts._language };
      return new MedicineInteractionsViewModel(listReply(await requests.postJSON('medicineInteractions', question)));
    });
  }
}

/**
 * The wording depends on whether the user is a share.
 */
const requirementOf = ({ isShare }: Services['user']): string =>
  isShare ? texts.shareMedicalInteractionRequirement : texts.medicalInteractionRequirement;
