import { type MenuItem, shippedConfiguration } from '../../src/config';
import type { MenuData } from '../../src/menu/menu-data';
import type { Patient } from '../world';

/** Who looks at which of the two sites. */
export interface Visit {
  isPartnerSite: boolean;
  patient?: Patient;
  /** on the service's own site */
  signInPath: string;
}

interface ContentHub {
  enableContentHub?: boolean;
  contentHubPageTitle?: string;
}

const { menuConfig, ordavioIntegrationEnabled } = shippedConfiguration.featuresConfig;

const contentHubOf = (patient?: Patient): ContentHub =>
  (patient?.customData.featureFlags as { contentHubConfig?: ContentHub } | undefined)?.contentHubConfig ?? {};

/** Whether the item is there for this visitor: everything that its condition names must hold. */
function isVisible({ visibilityCondition = {} }: MenuItem, { isPartnerSite, patient }: Visit): boolean {
  const flags: Record<string, unknown> = {
    ...menuConfig,
    ordavioIntegrationEnabled,
    calendarVisible: isPartnerSite || patient?.customData.calendarVisible,
    enableContentHub: contentHubOf(patient).enableContentHub,
  };
  const hasPartnerAccount = isPartnerSite || Boolean(patient?.customData.profileOrdavioData);
  const { visible, invisible, vemoraOnly, ordavioOnly, withOrdavioAcc } = visibilityCondition;
  return (
    (!visible || Boolean(flags[visible])) &&
    (!invisible || !flags[invisible]) &&
    (!vemoraOnly || !isPartnerSite) &&
    (!ordavioOnly || isPartnerSite) &&
    (!withOrdavioAcc || hasPartnerAccount)
  );
}

const signIn = (url: string) => ({
  elementClass: 'btn btn-outline-light header-button',
  icon: 'icon-profile',
  textKey: 'login',
  url,
  isVemoraUrl: true,
});

/** The lists of the configuration as this visitor gets them. Who isn't signed in gets the way to sign in. */
export function menuLists(visit: Visit): MenuData['componentsBuildData'] {
  const { headerMenuItems, profileDropdownItems, tabStripItems } = menuConfig.componentsBuildData;
  const shown = (items: MenuItem[]) =>
    items
      .filter((item) => isVisible(item, visit))
      .map((item) => (item.useConfigText ? { ...item, text: contentHubOf(visit.patient).contentHubPageTitle } : item));
  if (!visit.patient)
    return {
      headerMenuItems: [
        ...shown(headerMenuItems).filter((item) => item.menuItemType !== 'dropdown'),
        signIn(visit.signInPath),
      ],
    };
  return {
    headerMenuItems: shown(headerMenuItems),
    profileDropdownItems: shown(profileDropdownItems),
    tabStripItems: shown(tabStripItems),
  };
}
