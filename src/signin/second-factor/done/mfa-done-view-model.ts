import type { SignInServices } from '../../services';
import { StepViewModel } from '../step-view-model';

export class MfaDoneViewModel extends StepViewModel {
  constructor(
    services: SignInServices,
    /** telephone number to which codes will be sent; empty if an authenticator app shows the codes */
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
