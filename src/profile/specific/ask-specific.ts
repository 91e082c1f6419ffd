import type { Services } from '../../shell/services';
import { askScript } from '../../toolkit';
import { ProfileSpecificFields } from './profile-specific-fields';

type Functions = Required<ProfileSpecificFields>;

const own = new ProfileSpecificFields();

/** A clinic's script may have replaced the function `name`. If the replacement fails, the original is called. */
export function askSpecific<Name extends keyof Functions>(
  { profileNames }: Pick<Services, 'profileNames'>,
  name: Name,
  ...facts: Parameters<Functions[Name]>
): ReturnType<Functions[Name]> {
  const ask = (fields: ProfileSpecificFields) =>
    (fields[name] as ((...facts: unknown[]) => ReturnType<Functions[Name]>) | undefined)?.call(fields, ...facts);
  return askScript(
    () => ask(profileNames.specific),
    () => ask(own),
  ) as ReturnType<Functions[Name]>;
}
