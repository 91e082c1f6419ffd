import { getLanguageText } from '../../localization';
import type { TabStrip } from '../../toolkit';
import type { ShellServices } from '../services';

interface ContentHubConfig {
  enableContentHub?: boolean;
  /** in several languages */
  contentHubPageTitle?: string;
}

/** The content hub has its tab only where the service has switched it on. */
export async function showContentHubTab({ user }: Pick<ShellServices, 'user'>, tabStrip: TabStrip): Promise<void> {
  const settings = (await user.getFeatureFlag('contentHubConfig')) as ContentHubConfig | undefined;
  const tab = tabStrip.tabs.find(({ id }) => id === 'contenthub');
  if (!settings?.enableContentHub || !tab) return;
  tab.label = getLanguageText(settings.contentHubPageTitle) || tab.label;
  tab.isHidden = false;
}
