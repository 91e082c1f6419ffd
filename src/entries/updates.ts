import { isInCall } from '../calls';
import { isPageHeld } from '../shell/lifecycle/is-page-held';
import { NewVersion } from '../shell/new-version/new-version';
import type { Services } from '../shell/services';

/** Has the home page follow updates of its site. */
export function followUpdates({
  navigationState,
  sectionService,
}: Pick<Services, 'navigationState' | 'sectionService'>) {
  const newVersion = new NewVersion(
    () => isInCall() || isPageHeld(),
    () => {
      const { currentSection } = sectionService;
      // The one that was pressed last may not be there yet.
      if (navigationState.historySection !== currentSection)
        history.replaceState(null, '', `#tabstrip-${currentSection}`);
      location.reload();
    },
  );
  newVersion.follow();
  sectionService.bind('sectionChanged', () => newVersion.takeOver());
}
