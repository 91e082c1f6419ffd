import { type MenuItem, shippedConfiguration } from '../../src/config';
import type { MenuData } from '../../src/menu/menu-data';
import type { Patient } from '../world';

/** Visitor of the service's own site or of the booking partner's site. Both sites show the menu. */
export interface Visit {
  isPartnerSite: boolean;
  patient?: Patient;
  /** path of the sign-in on the service's own site */
  signInPath: string;
}

interface ContentHub {
  enableContentHub?: boolean;
  contentHubPageTitle?: string;
}

const { menuConfig, ordavioIntegrationEnabled } = shippedConfiguration.featuresConfig;

const contentHubOf = (patient?: Patient): ContentHub =>
  (patient?.customData.featureFlags as { contentHubConfig?: ContentHub } | undefined)?.contentHubConfig ?? {};

/** Returns whether a visitor gets a menu item. All parts of the item's condition must be true. */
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

/** Returns the menu items for this visitor. Without a sign-in, these are only header items and a link to the sign-in
 *  page. */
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
