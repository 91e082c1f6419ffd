import { isInCall } from '../calls';
import { NewVersion } from '../shell/new-version/new-version';
import type { Services } from '../shell/services';

/** Whatever would have the browser ask before it leaves the page, such as a form or a file on its way. */
const isHeld = () => isInCall() || !dispatchEvent(new Event('beforeunload', { cancelable: true }));

/** Has the home page follow updates of its site. */
export function followUpdates({
  navigationState,
  sectionService,
}: Pick<Services, 'navigationState' | 'sectionService'>) {
  const newVersion = new NewVersion(isHeld, () => {
    const { currentSection } = sectionService;
    // The one that was pressed last may not be there yet.
    if (navigationState.historySection !== currentSection)
      history.replaceState(null, '', `#tabstrip-${currentSection}`);
    location.reload();
  });
  newVersion.follow();
  sectionService.bind('sectionChanged', () => newVersion.takeOver());
}
