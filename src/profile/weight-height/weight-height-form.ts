import { ScreenForm } from '../../shell/forms/screen-form';
import { tidyEntry } from '../../shell/forms/tidy-entry';
import type { Services } from '../../shell/services';
import type { DisplayUnit } from '../model/vital-signs';
import { tidyMeasure, type WeightHeightEntries, type WeightHeightService } from './weight-height-service';

/** Base class of forms with the fields of `WeightHeightFields.vue`. */
export abstract class WeightHeightForm<Used extends keyof Services = never>
  extends ScreenForm<'weightHeightService' | Used>
  implements WeightHeightEntries
{
  weight = '';
  weightUnit: DisplayUnit = 1;
  height = '';
  heightInches = '';
  heightUnit: DisplayUnit = 1;

  /** Returns the service after connecting it with this form, because all forms share one service. */
  get weightHeightService(): WeightHeightService {
    return this.services.weightHeightService.setViewModel(this);
  }

  get canChooseUnits(): boolean {
    return this.services.weightHeightService.allowUserToChangeUnits;
  }

  selectImperialWeight(isImperial: boolean): void {
    this.weightHeightService.selectImperialWeight(isImperial);
  }

  selectImperialHeight(isImperial: boolean): void {
    this.weightHeightService.selectImperialHeight(isImperial);
  }

  onWeightInput(event: Event): void {
    this.weight = tidyEntry(event, tidyMeasure);
  }

  onHeightInput(event: Event, entry: 'height' | 'heightInches' = 'height'): void {
    this[entry] = tidyEntry(event, tidyMeasure);
  }

  /** Returns whether weight and height are valid, and marks a wrong entry. */
  validateMeasures(): boolean {
    const checks = {
      weight: this.weightHeightService.validateWeight(),
      height: this.weightHeightService.validateHeight(),
    };
    for (const [name, check] of Object.entries(checks)) {
      if (check.success) continue;
      this.refuse(name, check.message);
      return false;
    }
    return true;
  }
}
