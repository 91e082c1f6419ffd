import type { ObservableObject, View } from '../../toolkit';

type ScriptModel = ObservableObject<Record<string, object>> & { raisedEvents?: Record<string, string> };

const nothing = () => {};
const resetViewScroller = ({ view }: { view: View }) => view.scrollToTop();

/** Handlers that older HTML and scripts call for their views and action sheets. The empty ones are no longer needed,
 *  because views and sheets do their work without being told. */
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
