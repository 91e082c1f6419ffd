import type { SignInServices } from '../../services';
import { StepViewModel } from '../step-view-model';

export class MfaDoneViewModel extends StepViewModel {
  constructor(
    services: SignInServices,
    /** number to which codes will be sent; empty if an authenticator app shows them */
    readonly phoneNumber = '',
    /** true if this device is remembered, so that only other devices need a code */
    readonly isDeviceTrusted = false,
  ) {
    super(services);
  }

  next(): void {
    this.trigger('next', {});
  }
}
