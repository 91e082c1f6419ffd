import { PropertyTagsClient } from '../../../shell/property-tags/property-tags-client';
import { TagOptionsHelper } from '../../../shell/property-tags/tag-options-helper';
import type { Services } from '../../../shell/services';

export type StateCode = string | number;

interface LocationPrompt {
  /** the list that the states belong to */
  parentTagName: string;
  states: { text: string; value: StateCode }[];
  /** where the patient lives, else the first one */
  selected?: StateCode;
}

/** The states to choose from, in an edition whose doctors are licensed for one each. */
export async function readLocationPrompt(
  services: Pick<Services, 'profileService' | 'reports' | 'site' | 'user'>,
): Promise<LocationPrompt | undefined> {
  const { profileService, reports, site, user } = services;
  const flag = (await user.getFeatureFlag('patientProps')) as
    | { usStatesField?: { enabled?: boolean; parentTagName?: string } }
    | undefined;
  if (!flag?.usStatesField?.enabled) return;
  const { parentTagName = '' } = flag.usStatesField;
  const client = new PropertyTagsClient({ apiRoot: site.apiRoot, trackError: (error) => reports.trackError(error) });
  const states = await new TagOptionsHelper(client).getCustomTagsBindingList(parentTagName, {
    sortAlphabetically: true,
    skipAddEmptyValue: true,
  });
  // A question without answers would hold the patient for good.
  if (!states.length) return;
  const profile = await profileService.profile();
  return { parentTagName, states, selected: profile?.coreSharedProfile?.state?.id ?? states[0]?.value };
}
