/** Conditions for showing a menu item. All of them must be met. */
interface VisibilityCondition {
  /** name of a flag of the service that must be on, such as `calendarVisible` */
  visible?: string;
  /** name of a flag of the service that must be off */
  invisible?: string;
  vemoraOnly?: true;
  ordavioOnly?: true;
  withOrdavioAcc?: true;
}

/** Item of the web header menu. */
export interface MenuItem {
  elementId?: string;
  id?: string;
  elementClass?: string;
  menuItemType?: 'dropdown' | 'divider' | 'dropdownLogout' | 'greeting';
  /** name of the counter that the item shows */
  specialType?: 'messages' | 'conditions';
  visibilityCondition?: VisibilityCondition;
  textKey?: string;
  /** key of the accessible name, for an item without a text */
  labelKey?: string;
  /** True if the item's text isn't one of the application's own texts. The service sets it instead: it is the title of
   *  the clinic's page that the item opens. */
  useConfigText?: true;
  /** CSS class of the icon */
  icon?: string;
  /** page on the partner's booking platform */
  ordavioPage?: string;
  dataPage?: string;
  vemoraSection?: string;
}

const divider = (visibilityCondition?: VisibilityCondition): MenuItem => ({
  menuItemType: 'divider',
  ...(visibilityCondition && { visibilityCondition }),
});

const headerMenuItems: MenuItem[] = [
  {
    elementId: 'menu-calendar',
    elementClass: 'header-link',
    visibilityCondition: { visible: 'calendarVisible' },
    textKey: 'customMenuBookAppointment',
    ordavioPage: 'search/doctors',
  },
  {
    elementId: 'menu-providers',
    elementClass: 'btn btn-outline-light header-button',
    visibilityCondition: { visible: 'favoriteDoctorsVisible' },
    icon: 'icon-heart',
    labelKey: 'customMenuFavorites',
    ordavioPage: 'favorites',
    dataPage: 'favorites',
  },
  { menuItemType: 'dropdown' },
];

const profileDropdownItems: MenuItem[] = [
  {
    visibilityCondition: { invisible: 'ordavioIntegrationEnabled', vemoraOnly: true },
    textKey: 'search',
    icon: 'icon-search',
    vemoraSection: 'search',
  },
  {
    icon: 'icon-content-hub',
    vemoraSection: 'contenthub',
    visibilityCondition: { visible: 'enableContentHub' },
    textKey: 'contentHubPageTitle',
    useConfigText: true,
  },
  { specialType: 'messages', textKey: 'messagesTitle', icon: 'icon-messages', vemoraSection: 'messages' },
  {
    specialType: 'conditions',
    visibilityCondition: { visible: 'conditionsEnabled' },
    textKey: 'conditions',
    icon: 'icon-condition',
    vemoraSection: 'condition',
  },
  divider({ withOrdavioAcc: true }),
  {
    elementId: 'profile-dropdown-appointments',
    visibilityCondition: { withOrdavioAcc: true },
    textKey: 'customMenuMyAppointments',
    icon: 'icon-calendar',
    ordavioPage: 'patient',
    dataPage: 'myAppointments',
  },
  {
    elementId: 'profile-dropdown-waiting-list',
    visibilityCondition: { visible: 'waitingListVisible' },
    textKey: 'customMenuWaitingList',
    icon: 'icon-waiting-list',
    ordavioPage: 'waiting-list',
    dataPage: 'waitingList',
  },
  {
    elementId: 'profile-dropdown-past-appointments',
    visibilityCondition: { withOrdavioAcc: true },
    textKey: 'customMenuPastAppointments',
    icon: 'icon-time-back',
    ordavioPage: 'patient/history',
    dataPage: 'pastAppointments',
  },
  divider({ visible: 'ordavioIntegrationEnabled' }),
  {
    elementId: 'dropdown-menu-calendar',
    visibilityCondition: { visible: 'calendarVisible' },
    textKey: 'customMenuBookAppointment',
    icon: 'icon-book',
    ordavioPage: 'search/doctors',
    dataPage: 'doctors',
  },
  divider(),
  { textKey: 'customMenuAccount', vemoraSection: 'profile' },
  { menuItemType: 'dropdownLogout' },
];

const tabStripItems: MenuItem[] = [
  { menuItemType: 'greeting', visibilityCondition: { ordavioOnly: true } },
  {
    icon: 'icon-content-hub',
    vemoraSection: 'contenthub',
    visibilityCondition: { visible: 'enableContentHub', ordavioOnly: true },
    textKey: 'contentHubPageTitle',
    useConfigText: true,
  },
  {
    specialType: 'messages',
    visibilityCondition: { ordavioOnly: true },
    textKey: 'messagesTitle',
    icon: 'icon-messages',
    vemoraSection: 'messages',
  },
  {
    specialType: 'conditions',
    visibilityCondition: { visible: 'conditionsEnabled', ordavioOnly: true },
    textKey: 'conditions',
    icon: 'icon-condition',
    vemoraSection: 'condition',
  },
  divider({ withOrdavioAcc: true }),
  {
    id: 'open-appointments',
    visibilityCondition: { withOrdavioAcc: true },
    textKey: 'customMenuMyAppointments',
    icon: 'icon-calendar',
    ordavioPage: 'patient',
    dataPage: 'myAppointments',
  },
  {
    id: 'open-waiting-list',
    visibilityCondition: { withOrdavioAcc: true, visible: 'waitingListVisible' },
    textKey: 'customMenuWaitingList',
    icon: 'icon-waiting-list',
    ordavioPage: 'waiting-list',
    dataPage: 'waitingList',
  },
  {
    id: 'open-past-appointments',
    visibilityCondition: { withOrdavioAcc: true },
    textKey: 'customMenuPastAppointments',
    icon: 'icon-time-back',
    ordavioPage: 'patient/history',
    dataPage: 'pastAppointments',
  },
  divider({ withOrdavioAcc: true }),
  { textKey: 'customMenuAccount', icon: 'icon-profile', vemoraSection: 'profile' },
];

/** Settings of the menus: switches for single items, and the items of the web header, of its profile menu and of the
 *  tab strip. */
export const menuConfig = {
  conditionsEnabled: true,
  favoriteDoctorsVisible: false,
  waitingListVisible: false,
  componentsBuildData: { headerMenuItems, profileDropdownItems, tabStripItems },
};
