import type { SectionModule } from '../../../shell/navigation/module-service';
import type { Services } from '../../../shell/services';
import type { DoctorSearchQuery } from '../../model/directory-search';
import { goOnInMessages } from '../../neighbours';
import type { DoctorSearchFilter, FindDoctorOptions } from '../model/search-filter';
import type { FindDoctorViewModel } from '../results/find-doctor-view-model';
import { SearchViews } from '../views';
import { SearchLandingViewModel } from './search-landing-view-model';

declare module '../../../shell/navigation/module-registry' {
  interface SectionModules {
    search: SearchModule;
  }
}

/** Module of the section "search", with which the application starts. It loads most of its screens only when they
 *  open. */
export class SearchModule implements SectionModule {
  #FindDoctor?: typeof FindDoctorViewModel;

  constructor(private readonly services: Services) {
    services.viewService.registerViews(Object.values(SearchViews));
  }

  async prepareDefaultView(done: () => void): Promise<void> {
    const { sectionService, user } = this.services;
    // In some clinics' editions, each doctor is licensed for one state. The search then asks for the patient's state
    // first.
    const asksForPlace = await user.getFeatureFlag('confirmLocationOnSearch');
    // The user may have changed to another section meanwhile, and must stay there.
    if (sectionService.currentSection === 'search') {
      if (asksForPlace) this.openFindDoctor(undefined, undefined, { confirmLocationEnabled: true });
      else this.vemoraSearch();
    }
    done();
  }

  /** Shows the start screen of the search. */
  vemoraSearch(): void {
    const { viewService } = this.services;
    if (viewService.tryNavigateToView(SearchViews.search)) return;
    viewService.navigateToView(SearchViews.search, new SearchLandingViewModel(this.services));
  }

  /** Called when the user comes back to the section, or is online again. Loads the directory again if the last attempt
   *  has failed. */
  refresh(): void {
    const landing = this.services.viewService.getViewModel(SearchViews.search) as Partial<SearchLandingViewModel>;
    if (landing?.loadingError) void landing.loadLocationData?.();
  }

  /** Opens the search for doctors. The fields of `serverFilter` are added to every query. */
  openFindDoctor(
    filter: DoctorSearchFilter = {},
    serverFilter: DoctorSearchQuery = {},
    { confirmLocationEnabled = false }: FindDoctorOptions = {},
  ): void {
    const view = confirmLocationEnabled ? SearchViews.search : SearchViews.findDoctorView;
    const open = () => {
      const search = this.#createSearch(confirmLocationEnabled);
      void search.load(filter, serverFilter);
      return search;
    };
    const later = () => this.prepareSearch().then(open);
    this.services.viewService.navigateToView<object>(view, this.#FindDoctor ? open() : later);
  }

  async prepareSearch(): Promise<void> {
    const { app, featureParts } = this.services;
    const [{ FindDoctorViewModel }] = await Promise.all([
      import('../results/find-doctor-view-model'),
      featureParts.ready('doctors'),
      app.viewEngine.find(SearchViews.findDoctorView.elementId)?.load(),
    ]);
    this.#FindDoctor = FindDoctorViewModel;
  }

  #createSearch(confirmLocationEnabled: boolean): FindDoctorViewModel {
    const search = new this.#FindDoctor!(this.services, confirmLocationEnabled);
    search.bind('openDoctor', ({ doctor }) => this.services.doctorsBindingService.showFoundVerifiedDoctor(doctor));
    search.bind('sendCase', () => goOnInMessages(this.services, (messages) => messages.startSendCase()));
    search.bind('openHelp', () => this.#openHelp());
    return search;
  }

  /** Handles the events of the start screen. */
  bindSearchEvents(landing: SearchLandingViewModel): void {
    landing.bind('openHelp', () => this.#openHelp());
    landing.bind('findVerifiedDoctor', (filter) => this.openFindDoctor(filter));
  }

  #openHelp(): void {
    goOnInMessages(this.services, (messages) => messages.openMessagesHelp());
  }
}
