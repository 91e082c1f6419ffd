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

/** The section "search", with which the application starts: it only knows the ways to its screens. */
export class SearchModule implements SectionModule {
  #FindDoctor?: typeof FindDoctorViewModel;

  constructor(private readonly services: Services) {
    services.viewService.registerViews(Object.values(SearchViews));
  }

  async prepareDefaultView(done: () => void): Promise<void> {
    const { sectionService, user } = this.services;
    // Where a doctor may only see patients of certain places, the search asks for the place first.
    const asksForPlace = await user.getFeatureFlag('confirmLocationOnSearch');
    // Who has gone on isn't taken back.
    if (sectionService.currentSection === 'search') {
      if (asksForPlace) this.openFindDoctor(undefined, undefined, { confirmLocationEnabled: true });
      else this.vemoraSearch();
    }
    done();
  }

  /** Shows the landing. */
  vemoraSearch(): void {
    const { viewService } = this.services;
    if (viewService.tryNavigateToView(SearchViews.search)) return;
    viewService.navigateToView(SearchViews.search, new SearchLandingViewModel(this.services));
  }

  /** Back in the section, or online again. */
  refresh(): void {
    const landing = this.services.viewService.getViewModel(SearchViews.search) as Partial<SearchLandingViewModel>;
    if (landing?.loadingError) void landing.loadLocationData?.();
  }

  /** The directory, narrowed by what the patient has chosen and by what the caller's `serverFilter` adds to each query. */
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

  /** Fetches the search, so that it opens at once. */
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

  /** Does what is pressed on the landing. */
  bindSearchEvents(landing: SearchLandingViewModel): void {
    landing.bind('openHelp', () => this.#openHelp());
    landing.bind('findVerifiedDoctor', (filter) => this.openFindDoctor(filter));
  }

  #openHelp(): void {
    goOnInMessages(this.services, (messages) => messages.openMessagesHelp());
  }
}
