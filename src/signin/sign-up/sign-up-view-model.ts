import { EmailForm } from '../main/email-form';

/** The e-mail address of a new account. */
export class SignUpViewModel extends EmailForm {}
