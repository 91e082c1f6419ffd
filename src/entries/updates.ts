import { isInCall } from '../calls';
import { isPageHeld } from '../shell/lifecycle/is-page-held';
import { NewVersion } from '../shell/new-version/new-version';
import type { Services } from '../shell/services';

/** Reloads the home page when its site has a new version, unless that would interrupt the user. */
export function followUpdates({
  navigationState,
  sectionService,
}: Pick<Services, 'navigationState' | 'sectionService'>) {
  const newVersion = new NewVersion(
    () => isInCall() || isPageHeld(),
    () => {
      const { currentSection } = sectionService;
      // The reload opens the section in the address. If a tab was pressed just now, the address may still name the
      // previous section, so it is updated first.
      if (navigationState.historySection !== currentSection)
        history.replaceState(null, '', `#tabstrip-${currentSection}`);
      location.reload();
    },
  );
  newVersion.follow();
  sectionService.bind('sectionChanged', () => newVersion.takeOver());
}
