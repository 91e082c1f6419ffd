import { watch } from 'vue';
import type { Tab, TabStrip } from '../../toolkit';

const isTab = (tab?: Tab): boolean => Boolean(tab?.id);
const isMessages = ({ id }: Tab): boolean => id === 'messages';
const copyOf = (tab: Tab): Tab => ({ ...tab });

/** Protects the tabs while a clinic's script changes them, so that patients always find their messages. Returns a
 *  function to call once the script has finished. From then on, the tab with the messages is restored if it is missing,
 *  and all tabs if none is shown. Nothing is restored earlier, because the script may remove a tab and then add it in
 *  another place. */
export function guardTabs(tabStrip: TabStrip): () => void {
  // Copies of the original tabs, because a clinic's script may change the tab objects. Only `badge`, the number of
  // unread messages, is always read from the original.
  const own = tabStrip.tabs.map((tab) =>
    Object.defineProperty(copyOf(tab), 'badge', { get: () => tab.badge, enumerable: true }),
  );
  watch(
    () => Array.isArray(tabStrip.tabs) && tabStrip.tabs.every(isTab),
    (areSound) => {
      if (areSound) return;
      // Anything that isn't a tab is removed immediately, because it would break the whole page. A clinic's script may
      // add `undefined`, for example, if it has searched for a tab by a wrong name.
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
    // A clinic's script may remove the tab with the messages, or replace it by a broken one. The original tab is then
    // added as a hidden one, which appears when somebody writes.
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
