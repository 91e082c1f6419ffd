import { watch } from 'vue';
import type { Tab, TabStrip } from '../../toolkit';

const isTab = (tab?: Tab): boolean => Boolean(tab?.id);
const isMessages = ({ id }: Tab): boolean => id === 'messages';
const copyOf = (tab: Tab): Tab => ({ ...tab });

/** Protects the tabs from a clinic's script. Call the returned function when the script has finished. */
export function guardTabs(tabStrip: TabStrip): () => void {
  // Keeps copies of the tabs, to restore them after the script, because the script may change the tabs themselves. Only
  // `badge` is read from the original tab, because the application may update it in the meantime.
  const own = tabStrip.tabs.map((tab) =>
    Object.defineProperty(copyOf(tab), 'badge', { get: () => tab.badge, enumerable: true }),
  );
  watch(
    () => Array.isArray(tabStrip.tabs) && tabStrip.tabs.every(isTab),
    (areSound) => {
      if (areSound) return;
      // Anything that isn't a tab is removed immediately, because it would break the whole page.
      console.error('The edition puts something into the tabs that is no tab with an "id".');
      if (!Array.isArray(tabStrip.tabs)) tabStrip.tabs = [];
      tabStrip.tabs.splice(0, tabStrip.tabs.length, ...tabStrip.tabs.filter(isTab));
    },
    { flush: 'sync' },
  );
  // Missing tabs are restored only when the clinic's script has finished. To move a tab, a script removes it and then
  // adds it in another place. If missing tabs were restored between these two steps, the tab would appear twice.
  return () => {
    watch(
      () => tabStrip.tabs.some(({ isHidden }) => !isHidden),
      (isAnyShown) => {
        if (isAnyShown) return;
        console.error('The edition leaves no tab, so all are back.');
        tabStrip.tabs = own.map(copyOf);
      },
      { immediate: true },
    );
    // If the tab with the messages is missing, adds it as a hidden tab, which appears when somebody writes.
    watch(
      () => {
        const tab = tabStrip.tabs.find(isMessages);
        return [tab, tab?.badge, tab?.isHidden] as const;
      },
      ([tab, unread]) => {
        if (!tab) tabStrip.tabs.push({ ...own.find(isMessages)!, isHidden: true });
        else if (unread) tab.isHidden = false;
      },
      { immediate: true },
    );
  };
}
