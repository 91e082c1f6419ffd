import type { SignInServices } from '../../services';
import { StepViewModel } from '../step-view-model';

export class MfaDoneViewModel extends StepViewModel {
  constructor(
    services: SignInServices,
    /** number to which codes will be sent; empty if an authenticator app shows them */
    readonly phoneNumber = '',
    /** This device is remembered, so only other devices need a code. */
    readonly isDeviceTrusted = false,
  ) {
    super(services);
  }

  next(): void {
    this.trigger('next', {});
  }
}
