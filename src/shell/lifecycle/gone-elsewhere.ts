import { texts } from '../../localization';
import { RequestError } from '../requests/request-error';
import type { ShellServices } from '../services';

/** Resolves with an error for the user if a change has failed because its item was deleted on another device. */
export async function goneElsewhere(
  error: unknown,
  isThere: () => boolean | Promise<boolean>,
  { activeProfileService, pageLife }: Pick<ShellServices, 'activeProfileService' | 'pageLife'>,
  text: string = texts.goneElsewhere,
): Promise<RequestError | undefined> {
  const isAnswered = error instanceof RequestError && error.status > 0 && error.status !== 401;
  if (!isAnswered) return;
  const person = activeProfileService.getId();
  await pageLife.catchUp();
  if (!(await activeProfileService.isInFamily())) {
    // The person was removed from the family. The application has already switched to the account holder, unless there
    // are unsaved entries about the removed person.
    const isShown = person === activeProfileService.getId();
    return new RequestError(isShown ? texts.memberGone : texts.memberRemoved, 404);
  }
  return (await isThere()) ? undefined : new RequestError(text, 404);
}
