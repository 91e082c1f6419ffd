import type { VNode } from 'vue';
import { forScripts } from '../helpers/for-scripts';
import { componentView } from './component-view';
import type { ViewRecord } from './view-entry';
import type { ViewEntry, ViewId, ViewService } from './view-service';

/** Where the view's markup is and what stands around it. */
interface Markup {
  /** "#" and the id of a template; without it the page has an element with the view's own id */
  viewTemplate?: string;
  viewClass?: string;
  title?: string;
}

type Options = Partial<Omit<ViewEntry, 'viewId' | 'elementId'>> & Markup;

/** Answers the screen of a view when it is first shown: its markup may come after its registration. */
export type ScreenOfScript = (elementId: string, markup: Markup) => ReturnType<ViewEntry['screen']>;

/** A view whose content is made while the view is already open. */
interface LateContent {
  componentFactory: () => Promise<VNode | undefined>;
  viewModel?: object;
}

interface Registration extends Pick<Options, 'isPersistent' | 'strictNavigateBack'> {
  viewId: ViewId;
  elementId: string;
  options?: Options;
}

/** The view service for scripts: they register a view by its names, and ask a model whether it is still in use. */
export function publicViewService(views: ViewService, screenOf: ScreenOfScript) {
  const open = views.navigateToView.bind(views);
  const register = ({ options = {}, ...view }: Registration) =>
    views.registerViews([{ screen: () => screenOf(view.elementId, options), ...options, ...view }]);

  const bindView = views.bindView.bind(views);
  views.bindView = (view, viewModel, afterBind) => {
    const viewId = typeof view === 'object' ? view.viewId : view;
    const { viewClass: cssClass } = views.viewsById[viewId] as ViewRecord & Markup;
    const isInitialized = () => views.isBound(viewId) && views.getViewModel(viewId) === viewModel;
    // It is no part of what the model holds.
    Object.defineProperty(viewModel, 'isInitialized', { value: isInitialized, configurable: true, writable: true });
    if (cssClass) Object.assign(viewModel, { cssClass });
    return bindView(view, viewModel, afterBind);
  };
  const getViewModel = (viewId: ViewId) => views.getViewModel(viewId) ?? { isInitialized: () => false };

  const service = forScripts(views, {
    register(viewId: ViewId, elementId: string, options?: Options, strictNavigateBack = false): unknown {
      register({ viewId, elementId, options, strictNavigateBack });
      return service;
    },
    registerPersistent(viewId: ViewId, elementId: string, options?: Options, strictNavigateBack = false): unknown {
      register({ viewId, elementId, options, strictNavigateBack, isPersistent: true });
      return service;
    },
    registerViews: (list: Registration[]) => list.forEach(register),
    navigateToView(viewId: ViewId, target: LateContent | Parameters<ViewService['navigateToView']>[1]): ViewRecord {
      if (!('componentFactory' in target)) return open(viewId, target);
      const { componentFactory, viewModel = {} } = target as LateContent;
      return open(viewId, async () => {
        const element = await componentFactory();
        return element && Object.assign(viewModel, componentView(element));
      });
    },
    getViewModel,
    getCurrentViewModel: () => getViewModel(views.getCurrentViewId() ?? ''),
    navigateToComponentView(viewId: string, element: VNode) {
      if (!views.viewsById[viewId]) register({ viewId, elementId: `#${viewId}` });
      service.navigateToView(viewId, element);
    },
    /** A component that was bound without being shown asks for its view, once. */
    componentViewReady(component: { _elementId: string; _navigationReady?: boolean }) {
      if (component._navigationReady) return;
      component._navigationReady = true;
      const record = views.getViewById(component._elementId);
      if (record) views.tryNavigateToView(record.viewId);
    },
    // Older markup names these handlers. Views tell their models by themselves.
    onViewAfterShow() {},
    componentViewBeforeShow() {},
  });
  // Our own screens ask the published function too: a script may have put its own in place.
  views.navigateToView = (view, target) =>
    service.navigateToView(typeof view === 'object' ? view.viewId : view, target as object);
  return service;
}
