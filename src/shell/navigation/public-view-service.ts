import type { VNode } from 'vue';
import { forScripts } from '../helpers/for-scripts';
import { componentView } from './component-view';
import type { ViewRecord } from './view-entry';
import type { ViewEntry, ViewId, ViewService } from './view-service';

/** Markup of a view that a clinic's script registers. */
interface Markup {
  /** "#" and the id of the element that contains the view's HTML. Default: the view's own `elementId`. */
  viewTemplate?: string;
  viewClass?: string;
  title?: string;
}

type Options = Partial<Omit<ViewEntry, 'viewId' | 'elementId'>> & Markup;

/** Returns the screen of a view. Called when the view is first shown, because a script may add the markup after it has
 *  registered the view. */
export type ScreenOfScript = (elementId: string, markup: Markup) => ReturnType<ViewEntry['screen']>;

/** Target of `navigateToView` whose content is created after the view has opened. */
interface LateContent {
  componentFactory: () => Promise<VNode | undefined>;
  viewModel?: object;
}

interface Registration extends Pick<Options, 'isPersistent' | 'strictNavigateBack'> {
  viewId: ViewId;
  elementId: string;
  options?: Options;
}

/** Adapter of the view service for clinics' scripts. */
export function publicViewService(views: ViewService, screenOf: ScreenOfScript) {
  const open = views.navigateToView.bind(views);
  const register = ({ options = {}, ...view }: Registration) =>
    views.registerViews([{ screen: () => screenOf(view.elementId, options), ...options, ...view }]);

  const bindView = views.bindView.bind(views);
  views.bindView = (view, viewModel, afterBind) => {
    const viewId = typeof view === 'object' ? view.viewId : view;
    const { viewClass: cssClass } = views.viewsById[viewId] as ViewRecord & Markup;
    // Scripts call this function to learn whether a view model is still bound to its view.
    const isInitialized = () => views.isBound(viewId) && views.getViewModel(viewId) === viewModel;
    // The property isn't enumerable, because it doesn't belong to the data of the model.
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
    /** Opens the view of a component. Only the first call for each component has an effect. */
    componentViewReady(component: { _elementId: string; _navigationReady?: boolean }) {
      if (component._navigationReady) return;
      component._navigationReady = true;
      const record = views.getViewById(component._elementId);
      if (record) views.tryNavigateToView(record.viewId);
    },
    // Older markup calls these two handlers. They do nothing, because views now notify their view models themselves.
    onViewAfterShow() {},
    componentViewBeforeShow() {},
  });
  // A clinic's script may replace `service.navigateToView`, so the application's own calls use that function too.
  views.navigateToView = (view, target) =>
    service.navigateToView(typeof view === 'object' ? view.viewId : view, target as object);
  return service;
}
