import { watch } from 'vue';
import type { Tab, TabStrip } from '../../toolkit';

const isTab = (tab?: Tab): boolean => Boolean(tab?.id);
const isMessages = ({ id }: Tab): boolean => id === 'messages';
const copyOf = (tab: Tab): Tab => ({ ...tab });

/** Whatever an edition does with the tabs, the patient finds the doctor who writes or calls. Answers what to do when it has
 *  changed them: meanwhile it may have taken some out to put them elsewhere. */
export function guardTabs(tabStrip: TabStrip): () => void {
  // The edition may change each of them, too. How many messages are unread counts as it is later.
  const own = tabStrip.tabs.map((tab) =>
    Object.defineProperty(copyOf(tab), 'badge', { get: () => tab.badge, enumerable: true }),
  );
  watch(
    () => Array.isArray(tabStrip.tabs) && tabStrip.tabs.every(isTab),
    (areSound) => {
      if (areSound) return;
      // What is no tab, such as one that was looked for by a wrong name, would end all drawing: it goes at once.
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
    // A clinic may have no use for messages, or a broken tab in their place. They wait out of sight until somebody writes.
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
