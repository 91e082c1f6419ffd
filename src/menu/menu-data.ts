import { initialOf } from '../localization/names';

export interface MenuItem {
  /** absent for a link */
  menuItemType?: 'dropdown' | 'greeting' | 'dropdownLogout' | 'divider' | 'html';
  /** the site's own markup, used as it is */
  rawHtml?: string;
  elementId?: string;
  elementClass?: string;
  text?: string;
  /** names the text among the menu's texts */
  textKey?: string;
  /** names the text that a screen reader says for an item without a visible one */
  labelKey?: string;
  /** class of the icon */
  icon?: string;
  iconContent?: string;
  /** The item carries this count. */
  specialType?: string;
  /** page of the booking partner's site */
  ordavioPage?: string;
  /** name by which that page is known as the current one */
  dataPage?: string;
  /** section of the application */
  vemoraSection?: string;
  url?: string;
  /** names the address among the menu's data */
  urlKey?: string;
  /** The address is a path of the service's site. */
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
  /** milliseconds before a clicked link shows that its page is loading */
  elementLoadingDelay: number;
  unreadCounts: Record<string, number | undefined>;
  /** counts that are the sum of others */
  complexCounts: Record<string, string[]>;
  /** ids of the elements that show a count */
  countLabelsIds: Record<string, string>;
  /** class of the profile button while there are no initials */
  anonymousIcon: string;
  firstName: string;
  lastName: string;
  initials: string;
  /** country of the partner's pages */
  calendarCountry: string;
  /** address of the service's site */
  vemoraUrl: string;
  /** The unread notifications of prescriptions are counted too. */
  dosespotVisible: boolean;
}

interface PersonalData extends Partial<MenuData> {
  unreadMessagesCount?: number;
  dosespotNotificationsCount?: number;
}

/** The site's answer. What is there for this user lies over what is there for all. */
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
