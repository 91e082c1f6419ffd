import { forScripts } from '../../shell/helpers/for-scripts';
import { publicViewService } from '../../shell/navigation/public-view-service';
import { togglePanel } from '../../shell/navigation/toggle-panel';
import type { Services } from '../../shell/services';
import { shareAccountActions } from './account';
import { markupHandlers } from './markup-handlers';
import { screenOfScript } from './script-screen';

/** Returns the functions for navigation, in the form that scripts expect. */
export function navigationNames(services: Services) {
  const { app, firstRun, moduleService, navigation, sectionService, serviceHooks, userStart, viewService } = services;
  let isNavigationEnabled = true;
  const ofModules = {
    ...markupHandlers.ofModules,
    serviceHooks,
    togglePanel,
    get isInitialized() {
      return userStart.isReady;
    },
    requestPermissions: () => firstRun.requestPermissions(),
    onDeviceReady: () => firstRun.onDeviceReady(),
    showDefaultSectionContent: () => serviceHooks.preloadInitialData?.(),
    // Does nothing, and exists only because clinics' scripts may still call it. The application itself checks whether
    // all modules are loaded, each time that a module is registered.
    checkModulesLoaded() {},
    tryShowSwipeMessage() {},
  };
  shareAccountActions(ofModules, services);
  return {
    $ms: forScripts(moduleService, ofModules),
    $ss: forScripts(sectionService, {
      tabStrip: app.tabStrip,
      // Only stores a value for clinics' scripts, and never stops the application from navigating.
      enableNavigation(isEnabled: boolean) {
        isNavigationEnabled = isEnabled;
      },
      canNavigate: () => isNavigationEnabled,
    }),
    $vs: publicViewService(viewService, screenOfScript),
    ofVemo: {
      ...markupHandlers.ofVemo,
      initPromise: userStart.ready,
      modulesLoadedPromise: moduleService.modulesLoaded,
      waitForCurrentView: (callback: () => void, delay?: number) =>
        void navigation.waitForCurrentView(delay).then(callback),
      // The letters "То" in this name are Cyrillic. They must stay, because scripts use the name with them.
      goBackТоFirstAndWait: (delay?: number) => navigation.goBackToFirstAndWait(delay),
    },
  };
}
