import { codeOf } from '../../platform/identity/identity-error';
import { FormViewModel } from '../../toolkit';
import { forgetEndedAccount } from '../flows/forget-ended-account';
import type { SignInServices } from '../services';

/** Failures that are about one field, by their code. Without a text the page's own words are said there. */
export type Refusals = Record<string, { field: string; text?: () => string }>;

/** Raised when a form has done its part. */
export interface Done {
  /** Whoever goes on from there may set how long that takes: the form stays busy. It may answer a further step. */
  until?: Promise<unknown>;
}

/** A form of the sign-in page. What the service refuses is said beside the field that it is about. */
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
