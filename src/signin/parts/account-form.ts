import { codeOf } from '../../platform/identity/identity-error';
import { FormViewModel } from '../../toolkit';
import { forgetEndedAccount } from '../flows/forget-ended-account';
import type { SignInServices } from '../services';

/** Errors from the service that are shown beside a field, by their code. Without `text`, the default message for the
 *  code is shown. */
export type Refusals = Record<string, { field: string; text?: () => string }>;

/** Payload of the event "done", which a form raises when the user has completed it. */
export interface Done {
  /** Promise that a listener can set. The form stays busy until the promise settles. */
  until?: Promise<unknown>;
}

/** Base of the forms on the sign-in page. Shows errors from the service beside the field to which they belong. */
export abstract class AccountForm<Events extends object = object> extends FormViewModel<Events> {
  protected readonly refusals: Refusals = {};

  constructor(protected readonly services: SignInServices) {
    super();
  }

  protected override fail(error: unknown): void {
    const { messages, visitor } = this.services;
    if (codeOf(error) === 'UserNotFoundException') void forgetEndedAccount(visitor.email, this.services);
    const { field, text } = this.refusals[codeOf(error) ?? ''] ?? {};
    if (field && text) {
      this.refuse(field, text());
      return;
    }
    messages.showError(error);
    if (!field) return;
    this.refuse(field, messages.text);
    messages.hide();
  }
}
