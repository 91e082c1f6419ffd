import { watch } from 'vue';
import type { Tab, TabStrip } from '../../toolkit';

const isTab = (tab?: Tab): boolean => Boolean(tab?.id);
const isMessages = ({ id }: Tab): boolean => id === 'messages';
const copyOf = (tab: Tab): Tab => ({ ...tab });

/** Protects the tabs while an edition changes them, so that patients always find their messages. Returns a function to
 *  call once the edition has finished. A missing tab is only restored then, because the edition may remove a tab and
 *  put it elsewhere. */
export function guardTabs(tabStrip: TabStrip): () => void {
  // Copies, because the edition may change the tabs themselves. Only the number of unread messages stays up to date.
  const own = tabStrip.tabs.map((tab) =>
    Object.defineProperty(copyOf(tab), 'badge', { get: () => tab.badge, enumerable: true }),
  );
  watch(
    () => Array.isArray(tabStrip.tabs) && tabStrip.tabs.every(isTab),
    (areSound) => {
      if (areSound) return;
      // Something that is no tab would break the whole page, so it is removed at once. An edition may have searched for
      // a tab by a wrong name, for example.
      console.error('The edition puts something into the tabs that is no tab with an "id".');
      if (!Array.isArray(tabStrip.tabs)) tabStrip.tabs = [];
      tabStrip.tabs.splice(0, tabStrip.tabs.length, ...tabStrip.tabs.filter(isTab));
    },
    { flush: 'sync' },
  );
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
    // An edition may remove the messages, or put a broken tab in their place. They are then added as a hidden tab,
    // which appears when somebody writes.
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
