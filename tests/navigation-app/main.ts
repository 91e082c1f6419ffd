/*
 * Starts a small application with two sections on the shell's real navigation services, with plain
 * objects for whatever else they are given. One `services` object is shared by all of them: it is
 * filled step by step, and each navigation service receives the object itself. The modules open
 * the list view of their section, and the rows of that list open the views inside through
 * `viewService`.
 */
import '@ionic/vue/css/core.css';
import '@ionic/vue/css/structure.css';
import '../../src/toolkit/toolkit.css';
import '../../src/shell/theme.css';
import { LoadingTool } from '../../src/shell/dialogs/loading-tool';
import { fakeServices } from '../../src/shell/fake-services';
import { ModuleService } from '../../src/shell/navigation/module-service';
import { Navigation } from '../../src/shell/navigation/navigation';
import { NavigationState } from '../../src/shell/navigation/navigation-state';
import { installRouterHooks } from '../../src/shell/navigation/router-hooks';
import { SectionService } from '../../src/shell/navigation/section-service';
import { defineView, ViewService } from '../../src/shell/navigation/view-service';
import { Application } from '../../src/toolkit';
import { drawApplication } from '../../src/toolkit/draw-application';
import { FormViewModel } from './form-view-model';

const tabs = [
  { id: 'letters', label: 'Letters', icon: '' },
  { id: 'forms', label: 'Forms', icon: '' },
];

const services = fakeServices({
  activeProfileService: { keepFor() {}, showFor() {} },
  app: new Application(),
  page: {
    sections: tabs.map(({ id }) => id),
    defaultSection: 'letters',
    isEditionAwaited: false,
    modules: tabs.map(({ id }) => id),
    isNativeShell: false,
    storage: localStorage,
    // Read anew at each call, because the address changes while the application runs.
    hash: () => location.hash,
    setHash: (hash) => {
      location.hash = hash;
    },
    openPage: (address) => location.assign(address),
  },
  user: { id: '1' },
  userStart: { isReady: true },
  firstRun: { onSectionStart: () => {} },
  reports: { trackEvent: () => {} },
  site: { isOnLine: () => true },
  dialogs: { showMessage: async () => {} },
});
// Each constructor receives `services` as it is at that moment. One that reads another service
// while it is built finds just those assigned above it, so keep this order.
services.loadingTool = new LoadingTool(services);
services.navigationState = new NavigationState('letters');
services.navigation = new Navigation(services);
services.sectionService = new SectionService(services);
services.moduleService = new ModuleService(services);
services.viewService = new ViewService(services);

/**
 * Shared by three views. The import runs when a view asks for its screen, and the module itself is
 * loaded once.
 */
const list = () => import('./ListScreen.vue');
const lettersView = defineView({
  viewId: 'letters',
  elementId: '#tabstrip-letters',
  screen: list,
  isPersistent: true,
  hasTabStrip: true,
});
const letterView = defineView({
  viewId: 'letter',
  elementId: '#view-letter',
  screen: () => import('./LetterScreen.vue'),
  transition: 'slide:left',
});
const formsView = defineView({
  viewId: 'forms',
  elementId: '#tabstrip-forms',
  screen: list,
  isPersistent: true,
  hasTabStrip: true,
});
const archiveView = defineView({
  viewId: 'archive',
  elementId: '#tabstrip-forms-archive',
  screen: list,
  transition: 'slide:left',
  hasTabStrip: true,
});
const formView = defineView({
  viewId: 'form',
  elementId: '#view-form',
  screen: () => import('./FormScreen.vue'),
  transition: 'overlay:up',
});

const { app, moduleService, viewService } = services;
const letters = {
  title: 'Letters',
  rows: Array.from({ length: 30 }, (_, index) => {
    // Counts from 1, so index 0 gives "Letter 1" and index 29 gives "Letter 30".
    const title = `Letter ${index + 1}`;
    return { title, open: () => viewService.navigateToView(letterView, { title }) };
  }),
};
/**
 * The form gets a new view model at each opening, so a text left from an earlier visit can't hold
 * the patient back. The archive opens with an empty list.
 */
const forms = {
  title: 'Forms',
  rows: [
    { title: 'Form', open: () => viewService.navigateToView(formView, new FormViewModel()) },
    { title: 'Archive', open: () => viewService.navigateToView(archiveView, { title: 'Archive', rows: [] }) },
  ],
};

// Lets a test reach the services from within the page.
Object.assign(window, { services });
app.tabStrip.tabs = tabs;
const element = document.querySelector('#app')!;
drawApplication(app, element);
// The views are registered before the modules, whose callbacks navigate to them. Each callback
// calls `done` after it has asked for its view.
app.begin(element, () => {
  installRouterHooks(services);
  services.sectionService.setTabStrip();
  viewService.registerViews([lettersView, letterView, formsView, archiveView, formView]);
  moduleService.register('letters', {
    prepareDefaultView(done) {
      viewService.navigateToView(lettersView, letters);
      done();
    },
  });
  moduleService.register('forms', {
    prepareDefaultView(done) {
      viewService.navigateToView(formsView, forms);
      done();
    },
  });
});
