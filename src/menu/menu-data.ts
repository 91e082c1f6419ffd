import { initialOf } from '../localization/names';

export interface MenuItem {
  /** kind of item; undefined for a link */
  menuItemType?: 'dropdown' | 'greeting' | 'dropdownLogout' | 'divider' | 'html';
  /** the site's own markup, inserted as HTML */
  rawHtml?: string;
  elementId?: string;
  elementClass?: string;
  text?: string;
  /** key of the item's text in `MenuData.locals` */
  textKey?: string;
  /** key of the accessible name in `MenuData.locals`, for an item without a visible text */
  labelKey?: string;
  /** CSS class of the icon */
  icon?: string;
  iconContent?: string;
  /** key of the number beside the item, in `unreadCounts` or `complexCounts` */
  specialType?: string;
  /** page on the booking partner's site */
  ordavioPage?: string;
  /** name of the page `ordavioPage`; the menu marks the item while the global variable `pageName` has this value */
  dataPage?: string;
  /** section of the application */
  vemoraSection?: string;
  url?: string;
  /** name of the field in `MenuData` that holds the address */
  urlKey?: string;
  /** true if `url` is a path on the service's site */
  isVemoraUrl?: boolean;
  urlTarget?: string;
}

export type MenuGroup = 'headerMenuItems' | 'tabStripItems' | 'profileDropdownItems';

export interface MenuData {
  isVemora: boolean;
  componentsBuildData: Partial<Record<MenuGroup, MenuItem[]>>;
  /** texts by key */
  locals: Record<string, string>;
  tabStripMenuId: string;
  profileDropdownButtonId: string;
  /** milliseconds until a clicked link is marked as loading */
  elementLoadingDelay: number;
  unreadCounts: Record<string, number | undefined>;
  /** counts that are the sum of other counts; each has a list with the names of these other counts */
  complexCounts: Record<string, string[]>;
  /** ids of the elements that show the counts, by the name of the count */
  countLabelsIds: Record<string, string>;
  /** CSS class of the profile button as long as there are no initials */
  anonymousIcon: string;
  firstName: string;
  lastName: string;
  initials: string;
  /** country in the links to pages on the booking partner's site */
  calendarCountry: string;
  /** address of the service's site */
  vemoraUrl: string;
  /** true if the menu also counts unread notifications about prescriptions */
  dosespotVisible: boolean;
}

interface PersonalData extends Partial<MenuData> {
  unreadMessagesCount?: number;
  dosespotNotificationsCount?: number;
}

/** Data that the site returns for the menu. Values in `specific` are only for this user, and override the values for
 *  all users. */
export interface MenuReply extends Partial<MenuData> {
  specific?: PersonalData;
}

const newId = () => `id_${Math.random().toString(16).slice(2)}`;

export function prepareMenuData(reply: MenuReply, isVemora: boolean): MenuData {
  return {
    isVemora,
    componentsBuildData: {},
    locals: {},
    tabStripMenuId: 'custom-tabstrip-menu',
    profileDropdownButtonId: 'dropdown-menu-button',
    elementLoadingDelay: 1500,
    complexCounts: { profileDropdown: ['messages'] },
    unreadCounts: { messages: reply.specific?.unreadMessagesCount },
    countLabelsIds: { messages: newId(), profileDropdown: newId() },
    anonymousIcon: 'icon-profile',
    firstName: '',
    lastName: '',
    initials: '',
    calendarCountry: '',
    vemoraUrl: '',
    dosespotVisible: false,
    ...reply,
    ...reply.specific,
  };
}

export const initialsOf = (...names: string[]) => names.map(initialOf).join('');
