import { ObservableObject } from '../../toolkit';
import { ViewEngine } from '../../toolkit/view-engine';
import type { ConfirmOptions } from '../dialogs/dialogs';
import { fakeServices } from '../fake-services';
import type { ViewCallbacks } from './view-entry';
import { ViewService } from './view-service';

class Events extends ObservableObject<Record<string, object>> {}

class Screen {
  declare $props: { vm: ViewCallbacks };
}

export const waysOut = ['one step back', 'another section', 'the end of the session', 'closing the page'] as const;

/** For tests: returns those of the `waysOut` by which the user can't leave the view at once, for example because the
 *  application first asks about unsaved entries. `leaveBy` returns true if the application has kept the user in the
 *  view. */
export const heldBy = (viewModel: ViewCallbacks): string[] =>
  waysOut.filter((way) => openedForm(viewModel, false).leaveBy(way));

/** For tests: opens a view model in a fake page, where `leaveBy` tries to leave it. `isLeaving` is the user's answer to
 *  the question whether to leave. */
export function openedForm(viewModel: ViewCallbacks, isLeaving = true) {
  const asked: ConfirmOptions[] = [];
  /** where the application took the user after the question, such as "messages" or "1 back" */
  const led: string[] = [];
  const sectionService = Object.assign(new Events(), {
    getOpenViews: () => ['#form', '#list'],
    getCurrentSectionView: () => '#form',
    goToSection: (section: string) => void led.push(section),
  });
  const moduleService = new Events();
  const services = fakeServices({
    activeProfileService: { keepFor() {} },
    accountActions: { logout: async () => void led.push('signed out') },
    app: { viewEngine: new ViewEngine(), view: () => undefined },
    dialogs: {
      showConfirmWithOptions: async (question) => {
        asked.push(question);
        return isLeaving;
      },
    },
    loadingTool: { isSavingShown: false },
    moduleService: moduleService as never,
    navigation: { goBack: (count) => void led.push(`${count} back`) },
    sectionService: sectionService as never,
  });
  const viewService = new ViewService(services);
  viewService.registerViews([{ viewId: 'form', elementId: '#form', screen: async () => ({ default: Screen }) }]);
  viewService.bindView('form', viewModel);
  const change = () => ({ section: 'messages', currentSection: 'profile', shouldSkipNavigation: false });

  /** Tries to leave the view. Returns true if the application keeps the user there for now, for example to ask a
   *  question. */
  function leaveBy(way: (typeof waysOut)[number]): boolean {
    const record = { ...change(), cancelLogout: false };
    const event = new Event('beforeunload', { cancelable: true });
    if (way === 'one step back') {
      const answer = viewService.replaceBackView({ oldView: '#form', newView: '#list' });
      return typeof answer === 'object' && 'keepOldView' in answer;
    }
    if (way === 'another section') sectionService.trigger('beforeSectionChange', record);
    else if (way === 'the end of the session') moduleService.trigger('beforeLogout', record);
    else viewService.onBeforeUnload(event);
    return record.shouldSkipNavigation || record.cancelLogout || event.defaultPrevented;
  }

  return { asked, leaveBy, led, viewService };
}
