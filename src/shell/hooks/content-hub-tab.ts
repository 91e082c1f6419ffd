import { getLanguageText } from '../../localization';
import type { TabStrip } from '../../toolkit';
import type { ShellServices } from '../services';

interface ContentHubConfig {
  enableContentHub?: boolean;
  /** title of the tab in all languages, from which `getLanguageText` picks the user's */
  contentHubPageTitle?: string;
}

/** Shows the tab of the content hub, if the service has enabled the content hub for this user. */
export async function showContentHubTab({ user }: Pick<ShellServices, 'user'>, tabStrip: TabStrip): Promise<void> {
  const settings = (await user.getFeatureFlag('contentHubConfig')) as ContentHubConfig | undefined;
  const tab = tabStrip.tabs.find(({ id }) => id === 'contenthub');
  if (!settings?.enableContentHub || !tab) return;
  tab.label = getLanguageText(settings.contentHubPageTitle) || tab.label;
  tab.isHidden = false;
}
