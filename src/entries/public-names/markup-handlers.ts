import type { ObservableObject, View } from '../../toolkit';

type ScriptModel = ObservableObject<Record<string, object>> & { raisedEvents?: Record<string, string> };

const nothing = () => {};
const resetViewScroller = ({ view }: { view: View }) => view.scrollToTop();

/** Handlers that older markup and scripts name for their views and sheets. What has nothing to do any more, our own views
 *  and sheets do by themselves. */
export const markupHandlers = {
  page: { largeHeader: nothing, initAppBanner: nothing },
  ofVemo: {
    resetViewScroller,
    hideDatePickers: resetViewScroller,
    showDatePickers: nothing,
    prepareDefaultFocus: nothing,
    /** Ends what listens to a view model. The view itself lets go of it when it is closed. */
    unbind(_element: unknown, viewModel: ScriptModel, events = Object.values(viewModel.raisedEvents ?? {})) {
      for (const event of ['change', ...events]) viewModel.unbind(event);
    },
  },
  ofModules: { releaseActionSheet: nothing, closeActionSheet: nothing },
};
