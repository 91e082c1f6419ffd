/*
 * Fills gaps in `pageValues`, which is both the result and the memory: a list found there isn't
 * requested again. `load` runs the texts and the choices side by side. A failed or empty list is
 * left unset, so the next `load` tries it again.
 */
import { config } from '../../config';
import { texts } from '../../localization';
import { codeOf, OFFLINE } from '../../platform/identity/identity-error';
import { PropertyTagsClient } from '../../shell/property-tags/property-tags-client';
import { TagOptionsHelper } from '../../shell/property-tags/tag-options-helper';
import type { OperationName } from '../../shell/requests/operations';
import { pageValues, type SignInPageValues } from '../page-values';
import type { SignInServices } from '../services';

type Needs = Pick<SignInServices, 'reports' | 'server' | 'visitor'>;
type ListName = 'ordavioRegions' | 'states' | 'sexAtBirthOptions';

/** Value of the feature flag `patientProps`: further fields that a clinic asks for. */
interface PatientProps {
  usStatesField?: TagField;
  sexAtBirthField?: TagField;
}

interface TagField {
  enabled?: boolean;
  parentTagName: string;
}

/** Loads texts and lists of choices for the profile form. A list that can't be loaded stays undefined. */
export class PageLists {
  readonly #tagOptions: TagOptionsHelper;
  #loading?: Promise<unknown>;

  constructor(private readonly services: Needs) {
    const { reports, server } = services;
    const trackError = (error: unknown) => reports.trackError(error);
    this.#tagOptions = new TagOptionsHelper(new PropertyTagsClient({ apiRoot: server.apiRoot, trackError }));
  }

  /** Loads all lists that are still missing. Resolves even if the service refuses some of them, and rejects without
   *  a connection. */
  load(): Promise<unknown> {
    // Overlapping calls share one promise. It is cleared once settled, also after a failure, so
    // that a later call can retry. After a rejection, the other requests may still be running and
    // filling in their lists.
    this.#loading ??= Promise.all([this.#loadTexts(), this.#loadChoices()]).finally(() => {
      this.#loading = undefined;
    });
    return this.#loading;
  }

  async #loadTexts(): Promise<void> {
    const { reports, server, visitor } = this.services;
    pageValues.patientEssentialsConfig ??= visitor.getFeatureFlag(
      'patientEssentialsConfig',
    ) as SignInPageValues['patientEssentialsConfig'];
    const load = async (name: 'termsData' | 'termsConsents', path: OperationName) => {
      if (pageValues[name]) return;
      try {
        pageValues[name] = await server.sendRequest(`${path}/${texts._language}`);
      } catch (error) {
        // Only a lost connection makes `load` reject. Other errors are reported, and the other
        // text is still loaded.
        if (codeOf(error) === OFFLINE) throw error;
        reports.trackError(error);
      }
    };
    await Promise.all([load('termsData', 'getAllTerms'), load('termsConsents', 'getConsentsTexts')]);
  }

  async #loadChoices(): Promise<void> {
    const { usStatesField, sexAtBirthField } = (this.services.visitor.getFeatureFlag('patientProps') ??
      {}) as PatientProps;
    // The promise itself is stored, so a second call doesn't ask again while it is pending. `load`
    // doesn't wait for it.
    pageValues.patientGendersLoader ??= this.#loadGenders();
    await Promise.all([
      config.featuresConfig.ordavioSharedFields.regions && this.#loadRegions(),
      this.#loadTags('states', usStatesField, true),
      this.#loadTags('sexAtBirthOptions', sexAtBirthField),
    ]);
  }

  async #loadGenders() {
    const options = await this.#tagOptions.getPatientGenders();
    // Forgets an empty result, so that the next `load` asks again. Because of the await above,
    // this runs after `#loadChoices` has stored the promise and isn't overwritten by it.
    if (!options.length) pageValues.patientGendersLoader = undefined;
    return options;
  }

  async #loadRegions(): Promise<void> {
    if (pageValues.ordavioRegions) return;
    try {
      const regions = await this.services.server.sendRequest<{ id: string; name: string }[]>('ordavioRegions');
      // The first choice has an empty id and means that no region is set. Two regions give three
      // entries; an empty reply still gives one, and the list then counts as loaded.
      pageValues.ordavioRegions = [{ id: '', name: texts.clientNotSet }, ...regions];
    } catch (error) {
      this.services.reports.trackError(error);
    }
  }

  async #loadTags(name: ListName, field?: TagField, sortAlphabetically = false): Promise<void> {
    // A field that is missing from the flag or not enabled causes no request.
    if (pageValues[name] || !field?.enabled) return;
    const options = await this.#tagOptions.getCustomTagsBindingList(field.parentTagName, { sortAlphabetically });
    // An option with text `Red` and value `5` becomes `{ id: '5', name: 'Red' }`.
    if (options.length) pageValues[name] = options.map(({ text, value }) => ({ id: value, name: text }));
  }
}
