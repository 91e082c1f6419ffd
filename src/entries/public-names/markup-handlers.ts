import type { ObservableObject, View } from '../../toolkit';

type ScriptModel = ObservableObject<Record<string, object>> & { raisedEvents?: Record<string, string> };

const nothing = () => {};
const resetViewScroller = ({ view }: { view: View }) => view.scrollToTop();

/** Handlers that older HTML and scripts still call. The empty ones have nothing left to do. */
export const markupHandlers = {
  page: { largeHeader: nothing, initAppBanner: nothing },
  ofVemo: {
    resetViewScroller,
    hideDatePickers: resetViewScroller,
    showDatePickers: nothing,
    prepareDefaultFocus: nothing,
    /** Removes all listeners for `change` and for `events` from a view model. */
    unbind(_element: unknown, viewModel: ScriptModel, events = Object.values(viewModel.raisedEvents ?? {})) {
      for (const event of ['change', ...events]) viewModel.unbind(event);
    },
  },
  ofModules: { releaseActionSheet: nothing, closeActionSheet: nothing },
};
