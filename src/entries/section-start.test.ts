// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../shell/fake-services';
import { NavigationState } from '../shell/navigation/navigation-state';
import { SectionService } from '../shell/navigation/section-service';
import { stored } from '../shell/storage/keys';
import { Application } from '../toolkit';
import { createHomePage, dressApplication } from './home-page';

afterEach(() => {
  vi.unstubAllGlobals();
  localStorage.clear();
});

interface Visit {
  address?: string;
  /** section in which the last visit ended */
  last?: string;
  /** tabs that the clinic removes */
  without?: string[];
  /** section that the patient opens before the clinic's script has run */
  press?: string;
}

/** Opens the page and returns two sections in one text, such as "search, messages": the one with which the page starts,
 *  and the one that it shows after the clinic's script has changed the tabs. */
function visit({ address = '', last = '', press, without = [] }: Visit): string {
  vi.stubGlobal('editionScript', '/m/clinic.js');
  localStorage.setItem(stored.vemoraSection.key, last);
  const services = fakeServices({
    app: new Application(),
    moduleService: { navigateBack() {} },
    nativeShell: { isPresent: false },
    user: {},
  });
  dressApplication(services);
  const page = createHomePage(services, true);
  services.page = Object.assign(page, { hash: () => address });
  services.navigationState = new NavigationState(page.defaultSection);
  const sections = new SectionService(services);
  sections.setTabStrip();
  const first = sections.currentSection || 'nothing';
  if (press) sections.goToSection(press);
  const { tabStrip } = services.app;
  tabStrip.tabs = [...tabStrip.tabs.filter(({ id }) => !without.includes(id)), { id: 'clinic', label: '', icon: '' }];
  sections.openStart();
  expect(tabStrip.selectedId).toBe(sections.currentSection);
  return `${first}, ${sections.currentSection}`;
}

test.each<[string, Visit, string]>([
  ['a link to the clinic’s tab', { address: '#tabstrip-clinic', last: 'messages' }, 'nothing, clinic'],
  ['a visit that ended there', { last: 'clinic' }, 'nothing, clinic'],
  ['a tab of ours', { address: '#tabstrip-messages', last: 'clinic' }, 'messages, messages'],
  ['a section without a tab', { address: '#tabstrip-vitals', last: 'profile' }, 'profile, profile'],
  ['a link to nowhere', { address: '#tabstrip-nowhere', last: 'profile' }, 'nothing, profile'],
  ['the first visit', {}, 'nothing, search'],
  ['the first visit to a clinic without "Search"', { without: ['search'] }, 'nothing, messages'],
  ['… and without conversations', { without: ['search', 'messages'] }, 'nothing, condition'],
  ['a visit that ended in a tab that has gone since', { last: 'search', without: ['search'] }, 'search, messages'],
  ['a patient who has gone on', { last: 'search', press: 'profile', without: ['search'] }, 'search, profile'],
])('the application of a clinic begins where it should: %s', (_case, given, shown) => {
  expect(visit(given)).toBe(shown);
});
