import { texts } from '../../localization';
import { goneElsewhere } from '../../shell/lifecycle/gone-elsewhere';
import { hasAll } from '../../shell/requests/change-once';
import type { NewItem } from '../../shell/requests/record-sender';
import { asOffline, conflictError, offlineError } from '../../shell/requests/request-error';
import type { RestServices } from '../../shell/requests/rest-service';
import type { Services } from '../../shell/services';
import { plainCopy, RawService } from '../../toolkit';
import type { LabResult, LabResultValue, LabSheetScan } from '../model/lab-results';
import type { PatientProfile } from '../model/patient-profile';
import { explain } from './lab-catalogue';

type Sent = Pick<LabResult, 'id' | 'name'> & Partial<Pick<LabResult, 'dateCreated' | 'values'>>;

/** Options of `RecordSender` for repeating a request whose response was lost. */
type Again = Pick<NewItem<LabResult>, 'correct' | 'fixed' | 'form'>;

const SCAN_TIMEOUT = 40_000;

/** Returns a text for comparing two results. Results with the same content have the same text. */
const contentOf = ({ id, name, values = [] }: Sent): string =>
  JSON.stringify([id, name, values.map((value) => [value.id, value.name ?? '', value.value])]);

/** Service for changing the lab results of one person: the one who is shown when the service is made. */
export class LabResultsService extends RawService {
  /** name of the file that the user has chosen for the latest scan */
  pickedFile = '';
  readonly #profileId?: string;
  readonly server: RestServices;
  /** `addTest` stores a test first and its value in a second request. This holds the ids of the tests that are already
   *  stored, so that another try after an error adds only the value, not a second test. The key is the `test` object
   *  that was passed to `addTest`. */
  readonly #made = new WeakMap<object, string>();

  constructor(
    private readonly services: Services,
    profile: PatientProfile | null,
  ) {
    super();
    this.#profileId = profile?._id;
    this.server = services.server;
  }

  /** true while the person for whom this service was made is the active one */
  get isOfActivePerson(): boolean {
    return this.server === this.services.server;
  }

  getLabResults(): LabResult[] {
    return this.services.profileService.current?.labResults ?? [];
  }

  /** Resolves with a result as the service has it now, because another device may have changed it. */
  readResult(id: string): Promise<LabResult> {
    return this.#write(async () => {
      const result = (await this.#readAll()).find(({ _id }) => _id === id);
      if (!result) throw conflictError(texts.goneElsewhere);
      return result;
    }, id);
  }

  addPanel({ id, name, values }: Pick<LabResult, 'id' | 'name' | 'values'>): Promise<LabResult> {
    const result = { name, id, isActive: true, isPanel: true, values: plainCopy(values) };
    return this.#write((profileId) => this.#sendNew(result, () => this.server.labResult.add(profileId, result)));
  }

  /** After a failure, pass the same `test` object again. Otherwise the test may be added twice. */
  addTest(test: Pick<LabResult, 'id' | 'name'>, value: LabResultValue, date: Date): Promise<LabResult> {
    const { labResult } = this.server;
    const dateCreated = date.toISOString();
    const fields = { ...test, isActive: true, isPanel: false, dateCreated };
    return this.#write(async (profileId) => {
      const known = this.#made.get(test);
      const _id = known ?? (await this.#sendNew(fields, () => labResult.add(profileId, fields), { form: test }))._id;
      this.#made.set(test, _id);
      // The service accepts a value only for a test that it has already stored.
      return labResult.updateOne(profileId, _id, { values: [plainCopy(value)], dateCreated });
    });
  }

  /** For a panel of several tests, `values` is a list with all of its values. For a single test, it is just the one
   *  value, not a list. */
  updatePanelValues(id: string, values: LabResultValue[] | LabResultValue, date: Date): Promise<LabResult> {
    const change = { values: plainCopy(values) as LabResultValue[], dateCreated: date.toISOString() };
    return this.#write((profileId) => this.server.labResult.updateOne(profileId, id, change), id);
  }

  async deleteLabResult(id: string): Promise<void> {
    await this.#change(
      (profileId) => this.server.labResult.deleteOne(profileId, id),
      (results) => results.filter(({ _id }) => _id !== id),
    );
  }

  /** If a request fails, the server may have saved the panel all the same. So pass the same `form` object when the
   *  patient tries again: `recordSender` then recognizes the second attempt, and doesn't add the panel twice. */
  addCustomPanel(
    values: LabResultValue[],
    date: Date,
    panel: LabSheetScan & { panel: string },
    /** any object that stands for the form that the patient has filled in; its contents don't matter */
    form?: object,
  ): Promise<LabResult> {
    const fields = { values: plainCopy(values), dateCreated: date.toISOString(), panel: plainCopy(panel) };
    const result = { ...fields, id: 0, name: panel.panel };
    return this.#write((profile) =>
      this.#sendNew(result, () => this.#post('addCustomLabResult', { profile, ...fields }), {
        form,
        fixed: [result.name, date.toDateString()],
        // called if an earlier attempt has already stored the panel
        correct: async (sheet) =>
          hasAll(sheet, { values })
            ? sheet
            : this.#post('updateCustomPanel', { profile, values: fields.values, panelId: sheet._id }),
      }),
    );
  }

  updateCustomPanel(values: LabResultValue[], panelId: string): Promise<LabResult> {
    const change = { values: plainCopy(values), panelId };
    return this.#write((profile) => this.#post('updateCustomPanel', { profile, ...change }), panelId);
  }

  /** Lets the user choose a picture or PDF of a lab sheet, and resolves with its values. Never settles if no file is
   *  chosen. */
  async scanDocument(): Promise<LabSheetScan> {
    await this.services.featureParts.ready('documents').catch(explain);
    const { imageFileUpload } = this.services;
    await imageFileUpload.selectUploadImages({ imageAndPdf: true });
    this.pickedFile = imageFileUpload.fileUploadElement.value;
    return this.uploadLabFile(imageFileUpload.getUploadData());
  }

  async uploadLabFile(form: FormData): Promise<LabSheetScan> {
    const { loadingTool, requests } = this.services;
    const sending = requests.postJSON<LabSheetScan | null>('scanLabFile', form, { timeout: SCAN_TIMEOUT });
    const scan = await loadingTool.guardSlowSave(sending, texts.scanning);
    if (!scan?.values?.length) throw offlineError();
    return scan;
  }

  #post(path: 'addCustomLabResult' | 'updateCustomPanel', body: object): Promise<LabResult> {
    return this.services.requests.postJSON(path, body, { person: this.server.person });
  }

  async #readAll(): Promise<LabResult[]> {
    return (await this.server.profile.getAll())[0]?.labResults ?? [];
  }

  #sendNew(result: Sent, send: () => Promise<LabResult>, again: Again = {}): Promise<LabResult> {
    const { recordSender } = this.services;
    const [content, day] = [contentOf(result), result.dateCreated?.slice(0, 10) ?? ''];
    const isWanted = (one: LabResult) => contentOf(one) === content && one.dateCreated.startsWith(day);
    return recordSender.addToList({
      what: ['lab result', this.#profileId, content, day],
      ...again,
      known: () => (this.isOfActivePerson ? this.getLabResults() : this.#readAll()),
      send,
      read: () => this.#readAll(),
      isWanted,
    });
  }

  /** Sends a change of a result, and updates the list of results. `id`: id of the result; missing for a new one. */
  #write(send: (profileId: string) => Promise<LabResult>, id?: string): Promise<LabResult> {
    const change = (results: LabResult[], result: LabResult) => {
      const isNew = !results.some(({ _id }) => _id === result._id);
      return isNew ? [...results, result] : results.map((other) => (other._id === result._id ? result : other));
    };
    return this.#change(send, change, id);
  }

  async #change<Reply>(
    send: (profileId: string) => Promise<Reply>,
    change: (results: LabResult[], reply: Reply) => LabResult[],
    id?: string,
  ): Promise<Reply> {
    const { cacheService, profileService, site } = this.services;
    if (!site.isOnLine() || !this.#profileId) throw offlineError();
    const isThere = async () => {
      await profileService.profile();
      return !id || !this.isOfActivePerson || this.getLabResults().some(({ _id }) => _id === id);
    };
    const reply = await send(this.#profileId).catch(async (error) => {
      throw (await goneElsewhere(error, isThere, this.services)) ?? asOffline(error);
    });
    if (this.isOfActivePerson) profileService.updateLabResults(change(this.getLabResults(), reply));
    // Another person is shown, so the cached record can't be updated. It is marked as outdated, and is read again when
    // its person is shown.
    else cacheService.outdate('profile');
    return reply;
  }
}
