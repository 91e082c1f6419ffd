import { config } from '../../../config';
import { calendar, parseDate } from '../../../localization';
import { offlineError } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import { plainCopy, ViewModel } from '../../../toolkit';
import type { LabResult } from '../../model/lab-results';
import { readPersonShown } from '../../read-person-shown';
import { AddLabResultViewModel } from '../add/add-lab-result-view-model';
import { LabResultsService } from '../lab-results-service';
import { CataloguePanelViewModel } from '../panel/catalogue-panel-view-model';
import { CustomPanelViewModel } from '../panel/custom-panel-view-model';
import { rowOfTest } from '../rules/lab-rows';
import { LabTestViewModel } from '../test/lab-test-view-model';
import { labResultViews } from '../views';

/** Number of results that the list shows first, and adds each time that the user asks for more. Somebody who has been
 *  ill for years has hundreds of results. */
const PAGE = 60;

const timeOf = ({ dateCreated }: LabResult): number => parseDate(dateCreated)?.getTime() ?? 0;

/** View model of the list with the lab results of the person shown, the newest first. */
export class LabResultsViewModel extends ViewModel {
  results: LabResult[] = [];
  /** number of results that the screen has drawn */
  shown = PAGE;
  readonly disableDelete = config.featuresConfig.disableDeleteData;

  private constructor(private readonly services: Services) {
    super();
    const { profileService } = services;
    const follow = () => this.#list(profileService.current?.labResults);
    follow();
    this.track(() => profileService.bind('profileUpdated', follow));
    this.track(() => profileService.bind('profilePropertyChanged', follow));
  }

  static async load(services: Services): Promise<LabResultsViewModel> {
    if (!services.site.isOnLine()) throw offlineError();
    await readPersonShown(services);
    return new LabResultsViewModel(services);
  }

  /** Returns a new service for the person who is shown now. Code that waits for an answer should read this once and
   *  keep the service, because the user may switch to another person in the meantime. */
  get service(): LabResultsService {
    return new LabResultsService(this.services, this.services.profileService.current);
  }

  get years(): { year: string; results: LabResult[] }[] {
    const yearOf = (result: LabResult) => String(new Date(timeOf(result)).getFullYear());
    const shown = this.results.slice(0, this.shown);
    return [...new Set(shown.map(yearOf))].map((year) => ({
      year,
      results: shown.filter((result) => yearOf(result) === year),
    }));
  }

  get hasMore(): boolean {
    return this.shown < this.results.length;
  }

  async showMore(): Promise<boolean> {
    this.shown += PAGE;
    return true;
  }

  get canAdd(): boolean {
    return this.services.user.canWrite;
  }

  add(): void {
    const { services, service } = this;
    services.viewService.navigateToView(labResultViews.create, async () => {
      if (!services.site.isOnLine()) throw offlineError();
      return new AddLabResultViewModel(services, service);
    });
  }

  open(result: LabResult): void {
    const { services, service } = this;
    const { viewService } = services;
    if (result.id === 0)
      viewService.navigateToView(labResultViews.panel, new CustomPanelViewModel(services, service, result));
    else if (result.isPanel) {
      const panel = new CataloguePanelViewModel(services, service, result);
      viewService.navigateToView(labResultViews.panel, panel);
      void panel.load();
    } else viewService.navigateToView(labResultViews.info, () => this.#openTest(result));
  }

  async delete({ _id }: LabResult): Promise<void> {
    const { dialogs, loadingTool, viewService } = this.services;
    try {
      await loadingTool.guardSlowDelete(this.service.deleteLabResult(_id));
    } catch (error) {
      await dialogs.showMessage(error);
      viewService.leave(this);
    }
  }

  async #openTest({ _id, dateCreated, id, values = [] }: LabResult): Promise<LabTestViewModel> {
    const { service, services } = this;
    const row = rowOfTest(await services.labCatalogue.fetchPanelItems(id), values[0]?.value);
    const date = parseDate(dateCreated) ?? calendar.now();
    return new LabTestViewModel(services, row, {
      aboutInfo: await services.labCatalogue.fetchRefsInfo(row.refs),
      date,
      read: async () => {
        const { dateCreated, values = [] } = await service.readResult(_id);
        return { name: row.name, value: values[0]?.value ?? '', date: parseDate(dateCreated) ?? date };
      },
      save: async (entry) => {
        const value = { id, _id, value: entry.value, isPanel: false, units: row.units };
        await service.updatePanelValues(_id, value, entry.date);
        return true;
      },
    });
  }

  /** Updates the results in place. A changed result keeps its row, so the row keeps the focus. */
  #list(results: LabResult[] = []): void {
    const known = new Map(this.results.map((result) => [result._id, result]));
    const rows = results.map((result) => Object.assign(known.get(result._id) ?? {}, plainCopy(result)));
    this.results = rows.sort((one, other) => timeOf(other) - timeOf(one));
  }
}
