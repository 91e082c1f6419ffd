import type { SectionModule } from '../../shell/navigation/module-registry';
import type { ViewEntry } from '../../shell/navigation/view-service';
import type { Services } from '../../shell/services';
import type { OrdavioPageViewModel, PageOptions } from '../page/ordavio-page-view-model';

type SectionPage = PageOptions & Required<Pick<PageOptions, 'persistentSection'>>;

/** A section that begins with a page of the booking partner. The page stays there as it was left. */
export abstract class PartnerSectionModule implements SectionModule {
  protected abstract readonly view: ViewEntry<OrdavioPageViewModel>;
  protected abstract readonly start: SectionPage;
  page?: OrdavioPageViewModel;

  constructor(protected readonly services: Services) {}

  async prepareDefaultView(done: () => void): Promise<void> {
    const { app, navigation, sectionService, viewService } = this.services;
    // A press on the tab of the open section leads to its beginning.
    const isAgain = viewService.getCurrentViewId() === this.view.viewId;
    if (viewService.tryNavigateToView(this.view)) {
      if (isAgain && this.page!.showBack) this.setPendingRefresh();
      this.page!.tryRefresh();
    } else {
      const creating = this.createPage(this.start);
      // Its screen's file needn't wait for that.
      void app.viewEngine.find(this.view.elementId)?.load();
      const page = await navigation.guardSlowOpening(creating);
      // Who has gone on isn't taken back.
      if (sectionService.currentSection !== this.start.persistentSection) page.dispose();
      else {
        this.page = page;
        viewService.navigateToView(this.view, page);
      }
    }
    done();
  }

  /** What the partner shows has changed: it is read again when the section is next opened. */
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
