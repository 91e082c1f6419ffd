import type { Services } from '../../shell/services';
import { FormViewModel } from '../../toolkit';
import type { DisplayUnit } from '../model/vital-signs';
import { keepDecimal, type WeightHeightEntries, type WeightHeightService } from './weight-height-service';

type Entry = 'weight' | 'height' | 'heightInches';

/** A form that asks for weight and height. `WeightHeightFields.vue` shows them. */
export abstract class WeightHeightForm<Events extends object = object>
  extends FormViewModel<Events>
  implements WeightHeightEntries
{
  weight = '';
  weightUnit: DisplayUnit = 1;
  height = '';
  heightInches = '';
  heightUnit: DisplayUnit = 1;
  readonly #services: Pick<Services, 'weightHeightService'>;

  constructor(services: Pick<Services, 'weightHeightService'>) {
    super();
    this.#services = services;
  }

  /** Works on the entries of this form. */
  get weightHeightService(): WeightHeightService {
    return this.#services.weightHeightService.setViewModel(this);
  }

  get canChooseUnits(): boolean {
    return this.#services.weightHeightService.allowUserToChangeUnits;
  }

  selectImperialWeight(isImperial: boolean): void {
    this.weightHeightService.selectImperialWeight(isImperial);
  }

  selectImperialHeight(isImperial: boolean): void {
    this.weightHeightService.selectImperialHeight(isImperial);
  }

  onWeightInput(event: Event): void {
    this.#keepDecimal('weight', event);
  }

  onHeightInput(event: Event, entry: 'height' | 'heightInches' = 'height'): void {
    this.#keepDecimal(entry, event);
  }

  /** Says beside the entry what is wrong with the height. */
  validateHeight(): boolean {
    const check = this.weightHeightService.validateHeight();
    if (!check.success) this.refuse('height', check.message);
    return check.success;
  }

  #keepDecimal(entry: Entry, { target }: Event): void {
    const input = target as HTMLInputElement;
    const text = keepDecimal(input.value);
    if (text !== input.value) {
      const caret = (input.selectionEnd ?? 0) - 1;
      input.value = text;
      input.setSelectionRange(caret, caret);
    }
    this[entry] = text;
  }
}
