/*
 * Registers the view when it is constructed. Each visit then imports the view model on demand,
 * navigates to the view with a new instance and starts to look up the address.
 */
import type { SectionModule } from '../../shell/navigation/module-service';
import type { Services } from '../../shell/services';
import { contentHubView } from './view';

/** Module of the section "contenthub". It loads the clinic's page again at each visit. */
export class ContentHubModule implements SectionModule {
  readonly views = { contentHubView: contentHubView.viewId };

  constructor(private readonly services: Services) {
    services.viewService.registerViews([contentHubView]);
  }

  async prepareDefaultView(done: () => void): Promise<void> {
    const { sectionService, viewService } = this.services;
    const { ContentHubViewModel } = await import('./content-hub-view-model');
    // The user may have left the section during the import. Then nothing is shown, but `done` is
    // still called.
    if (sectionService.currentSection === 'contenthub') {
      const viewModel = new ContentHubViewModel(this.services);
      viewService.navigateToView(contentHubView, viewModel);
      // Not awaited, so `done` doesn't wait for the address; `contentUrl` stays empty until it
      // arrives.
      void viewModel.setUrl();
    }
    done();
  }
}
