/*
 * Reads the lists of regions and insurances, choosing the location from the profile or the
 * configuration, and keeps one promise for each kind.
 */
import { config } from '../config';
import { texts } from '../localization';
import type { OperationName } from '../shell/requests/operations';
import type { Services } from '../shell/services';
import type { NamedEntry, PatientProfile } from './model/patient-profile';

export type PartnerList = 'regions' | 'insurances';

const paths: Record<PartnerList, OperationName> = { regions: 'ordavioRegions', insurances: 'ordavioInsurances' };

/** Lists from the booking partner for the person's country. Each list is requested only once, even if the request
 *  fails. */
export class PartnerLists {
  readonly #lists = new Map<PartnerList, Promise<NamedEntry[]>>();

  constructor(
    private readonly services: Pick<Services, 'requests'>,
    private readonly profile: () => Promise<PatientProfile | null>,
  ) {}

  load(kind: PartnerList): Promise<NamedEntry[]> {
    const list = this.#lists.get(kind) ?? this.#read(kind);
    // Stored before the request has finished, so a second call in the meantime gets the same
    // promise.
    this.#lists.set(kind, list);
    return list;
  }

  async #read(kind: PartnerList): Promise<NamedEntry[]> {
    if (!config.featuresConfig.ordavioSharedFields[kind]) return [];
    const profile = await this.profile();
    const site = profile?.ordavio?.[0]?.siteLocation;
    // With the site X and the country Y in the profile, X is used. Without a site, a fixed country
    // code goes before Y.
    const location = site || config.fixedCountryCode || profile?.locationCountry || '';
    const entries = await this.services.requests.getJSON<NamedEntry[]>(
      `${paths[kind]}/${encodeURIComponent(location)}`,
    );
    // The first entry stands for no choice. A list that is switched off has no such entry either.
    return [{ id: '', name: texts.notSet }, ...entries];
  }
}
