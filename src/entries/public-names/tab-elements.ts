import type { Services } from '../../shell/services';
import type { Tab } from '../../toolkit';

const PLAIN_ICON = 'M12 4a8 8 0 1 0 0 16 8 8 0 0 0 0-16z';

const tabOf = (element: HTMLElement): Tab => ({
  id: element.dataset.section!,
  label: element.textContent.trim(),
  icon: element.querySelector('path')?.getAttribute('d') ?? PLAIN_ICON,
});

const tabElements = (nodes: Iterable<Node>): HTMLElement[] =>
  [...nodes].filter((node): node is HTMLElement => node instanceof HTMLElement && Boolean(node.dataset.section));

/** Adds or removes a tab when a clinic's script adds or removes an element with "data-section" in the tab strip. */
export function followTabElements({ app: { tabStrip } }: Pick<Services, 'app'>): void {
  const strip = document.getElementById('sectionTabStrip');
  if (!strip) return;
  const placeOf = (id?: string) => tabStrip.tabs.findIndex((tab) => tab.id === id);

  const observer = new MutationObserver((changes) => {
    for (const element of tabElements(changes.flatMap(({ addedNodes }) => [...addedNodes]))) {
      if (placeOf(element.dataset.section) >= 0 || element.parentElement !== strip) continue;
      tabStrip.tabs.splice(tabElements(strip.children).indexOf(element), 0, tabOf(element));
      // Removes the script's element, because the tab strip draws the new tab itself.
      element.remove();
      // Hides this removal from the observer, which would otherwise remove the tab.
      observer.takeRecords();
    }
    for (const element of tabElements(changes.flatMap(({ removedNodes }) => [...removedNodes]))) {
      const place = placeOf(element.dataset.section);
      if (place >= 0 && !strip.contains(element)) tabStrip.tabs.splice(place, 1);
    }
  });
  observer.observe(strip, { childList: true });
}
