/*
 * Maps each kind of second factor to a function that pairs its view with a new view model.
 */
import type { CodeSteps } from '../code-step';
import { confirmSmsView, enterKeyView } from '../views';
import { MfaCodeViewModel } from './mfa-code-view-model';
import { MfaSmsCodeViewModel } from './mfa-sms-code-view-model';

export const codeSteps: CodeSteps = {
  SOFTWARE_TOKEN_MFA: (_required, services) => ({ view: enterKeyView, viewModel: new MfaCodeViewModel(services) }),
  SMS_MFA: ({ codeDeliveryDetails }, services) => {
    // Without delivery details the view model still gets a string, which its masking needs.
    const phoneNumber = codeDeliveryDetails?.CODE_DELIVERY_DESTINATION ?? '';
    return { view: confirmSmsView, viewModel: new MfaSmsCodeViewModel(services, phoneNumber) };
  },
};
