import { texts } from '../../localization';
import { RequestError } from '../requests/request-error';
import type { ShellServices } from '../services';

/** Why a change has failed that the service has answered: what it was about may have been deleted on another device. So
 *  everything is read anew, as at a return. Answers what the user may read, or nothing while `isThere`. */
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
    // They stay shown as long as something typed about them is open.
    const isShown = person === activeProfileService.getId();
    return new RequestError(isShown ? texts.memberGone : texts.memberRemoved, 404);
  }
  return (await isThere()) ? undefined : new RequestError(text, 404);
}
