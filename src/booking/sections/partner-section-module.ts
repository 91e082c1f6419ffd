import type { SectionModule } from '../../shell/navigation/module-registry';
import type { ViewEntry } from '../../shell/navigation/view-service';
import type { Services } from '../../shell/services';
import type { OrdavioPageViewModel, PageOptions } from '../page/ordavio-page-view-model';

type SectionPage = PageOptions & Required<Pick<PageOptions, 'persistentSection'>>;

/** Base class for sections that begin with a page of the booking partner. The page stays open when the user leaves the
 *  section. */
export abstract class PartnerSectionModule implements SectionModule {
  protected abstract readonly view: ViewEntry<OrdavioPageViewModel>;
  protected abstract readonly start: SectionPage;
  page?: OrdavioPageViewModel;

  constructor(protected readonly services: Services) {}

  async prepareDefaultView(done: () => void): Promise<void> {
    const { app, navigation, sectionService, viewService } = this.services;
    const isAgain = viewService.getCurrentViewId() === this.view.viewId;
    if (viewService.tryNavigateToView(this.view)) {
      // Makes `tryRefresh` load the section's first page if the patient presses the tab of the open section.
      if (isAgain && this.page!.showBack) this.setPendingRefresh();
      this.page!.tryRefresh();
    } else {
      const creating = this.createPage(this.start);
      // Loads the code of the screen while the view model is being created.
      void app.viewEngine.find(this.view.elementId)?.load();
      const page = await navigation.guardSlowOpening(creating);
      // The user may have changed to another section meanwhile, and must stay there.
      if (sectionService.currentSection !== this.start.persistentSection) page.dispose();
      else {
        this.page = page;
        viewService.navigateToView(this.view, page);
      }
    }
    done();
  }

  /** Makes the page reload when the section is opened next. Called when the page's data may have changed. */
  setPendingRefresh(): void {
    if (this.page) this.page.needsRefresh = true;
  }

  protected async createPage(options: PageOptions): Promise<OrdavioPageViewModel> {
    const [{ OrdavioPageViewModel }] = await Promise.all([
      import('../page/ordavio-page-view-model'),
      this.services.featureParts.ready('directory', 'profile'),
    ]);
    return new OrdavioPageViewModel(this.services, options);
  }
}
