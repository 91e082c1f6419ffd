import type { SignInServices } from '../../services';
import { StepViewModel } from '../step-view-model';

export class MfaDoneViewModel extends StepViewModel {
  constructor(
    services: SignInServices,
    /** where the codes will go; without it an authenticator app shows them */
    readonly phoneNumber = '',
    /** The codes are for other devices. */
    readonly isDeviceTrusted = false,
  ) {
    super(services);
  }

  next(): void {
    this.trigger('next', {});
  }
}
