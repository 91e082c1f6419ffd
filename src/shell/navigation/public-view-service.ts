import type { VNode } from 'vue';
import { forScripts } from '../helpers/for-scripts';
import { ComponentScreen } from './component-view';
import type { ViewEntry, ViewId, ViewService } from './view-service';

type Options = Partial<Omit<ViewEntry, 'viewId' | 'elementId'>>;

interface Registration extends Pick<Options, 'isPersistent' | 'strictNavigateBack'> {
  viewId: ViewId;
  elementId: string;
  options?: Options;
}

/** The view service for scripts: they register a view by its names, and ask a model whether it is still in use. */
export function publicViewService(views: ViewService) {
  const register = ({ options, ...view }: Registration) =>
    views.registerViews([{ screen: async () => ({ default: ComponentScreen }), ...options, ...view }]);

  const getViewModel = (viewId: ViewId) => {
    const viewModel = views.getViewModel(viewId);
    const isInitialized = () => views.isBound(viewId) && views.getViewModel(viewId) === viewModel;
    return viewModel ? Object.assign(viewModel, { isInitialized }) : { isInitialized: () => false };
  };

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
    getViewModel,
    getCurrentViewModel: () => getViewModel(views.getCurrentViewId() ?? ''),
    navigateToComponentView(viewId: string, element: VNode) {
      if (!views.viewsById[viewId]) register({ viewId, elementId: `#${viewId}` });
      views.navigateToView(viewId, element);
    },
    // Older markup names these handlers. Views tell their models by themselves.
    onViewAfterShow() {},
    componentViewBeforeShow() {},
  });
  return service;
}
