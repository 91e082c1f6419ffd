import type { Services } from '../../shell/services';
import { askScript } from '../../toolkit';
import { ProfileSpecificFields } from './profile-specific-fields';

type Functions = Required<ProfileSpecificFields>;

const own = new ProfileSpecificFields();

/** Calls the function `name` of `ProfileSpecificFields` and returns its result. If a clinic's script has replaced this
 *  function, the replacement is called. If the replacement throws an error, the original function is called instead. */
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
