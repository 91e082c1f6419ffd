import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';

/** Both names are needed, unless the edition's script decides otherwise. */
export function validateNames(firstName?: string, lastName?: string): boolean {
  const check = { firstName, lastName, isValid: firstName !== '' && lastName !== '' };
  WhiteLabelEventEmitter.Get().trigger('profile.afterValidateNames', check);
  return check.isValid;
}
