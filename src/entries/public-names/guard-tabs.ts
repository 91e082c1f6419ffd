import { watch } from 'vue';
import type { Tab, TabStrip } from '../../toolkit';

const isTab = (tab?: Tab): boolean => Boolean(tab?.id);

/** What is no tab, such as one that was looked for by a wrong name, would end all drawing: it goes at once. Answers what to do
 *  when the edition has changed the tabs. */
export function guardTabs(tabStrip: TabStrip): () => void {
  const own = [...tabStrip.tabs];
  watch(
    () => tabStrip.tabs?.every(isTab),
    (areSound) => {
      if (areSound) return;
      console.error('The edition puts something into the tabs that is no tab with an "id".');
      tabStrip.tabs ??= [...own];
      tabStrip.tabs.splice(0, tabStrip.tabs.length, ...tabStrip.tabs.filter(isTab));
    },
    { flush: 'sync' },
  );
  return () => {
    if (tabStrip.tabs.some(({ isHidden }) => !isHidden)) return;
    console.error('The edition leaves no tab, so all are back: nobody would find their doctor.');
    tabStrip.tabs = own;
  };
}
