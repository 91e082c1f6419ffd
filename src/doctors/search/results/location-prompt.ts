import { PropertyTagsClient } from '../../../shell/property-tags/property-tags-client';
import { TagOptionsHelper } from '../../../shell/property-tags/tag-options-helper';
import type { Services } from '../../../shell/services';

export type StateCode = string | number;

interface LocationPrompt {
  /** The server describes doctors with tags, which are arranged as a tree. Each state is a tag, and this is the name of
   *  the tag above them all. The search needs it to find the doctors of one state. */
  parentTagName: string;
  states: { text: string; value: StateCode }[];
  /** state where the patient lives; if unknown, the first state of the list */
  selected?: StateCode;
}

/** Resolves with the states from which the patient chooses their own, or with undefined if the patient isn't asked. */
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
  // Without any states to choose from, the patient could never leave the question. So it isn't asked.
  if (!states.length) return;
  const profile = await profileService.profile();
  return { parentTagName, states, selected: profile?.coreSharedProfile?.state?.id ?? states[0]?.value };
}
