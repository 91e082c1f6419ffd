import { watch } from 'vue';
import type { Tab, TabStrip } from '../../toolkit';

const isTab = (tab?: Tab): boolean => Boolean(tab?.id);

/** Whatever an edition does with the tabs, the patient finds the doctor who writes or calls. */
export function guardTabs(tabStrip: TabStrip): void {
  // The edition may change each of them, too.
  const own = tabStrip.tabs.map((tab) => ({ ...tab }));
  watch(
    () => tabStrip.tabs?.every(isTab),
    (areSound) => {
      if (areSound) return;
      // What is no tab, such as one that was looked for by a wrong name, would end all drawing: it goes at once.
      console.error('The edition puts something into the tabs that is no tab with an "id".');
      tabStrip.tabs ??= [];
      tabStrip.tabs.splice(0, tabStrip.tabs.length, ...tabStrip.tabs.filter(isTab));
    },
    { flush: 'sync' },
  );
  watch(
    () => tabStrip.tabs.some(({ isHidden }) => !isHidden),
    (isAnyShown) => {
      if (isAnyShown) return;
      console.error('The edition leaves no tab, so all are back.');
      tabStrip.tabs = own;
    },
  );
  // A clinic may have no use for messages, or a broken tab in their place. They wait out of sight until somebody writes.
  watch(
    () => {
      const tab = tabStrip.tabs.find(({ id }) => id === 'messages');
      return [tab, tab?.badge, tab?.isHidden] as const;
    },
    ([tab, unread], [before]) => {
      if (!tab) tabStrip.tabs.push({ ...before!, isHidden: true });
      else if (unread) tab.isHidden = false;
    },
  );
}
