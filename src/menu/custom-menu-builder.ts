/*
 * Turns menu data into detached elements, which `loadMenu` then places on the page. The items of a
 * group pass through one switch, and the dropdown item builds a further group inside itself. The
 * data object is shared with `CustomMenu`, which later finds labels and links by the ids, classes
 * and data attributes set here, so these names must match on both sides.
 */
import { countOf, showCount } from './counts';
import { attachDropdown } from './dropdown';
import { element } from './element';
import { itemAddress, partnerPage } from './item-address';
import { logOut, openSection } from './menu-actions';
import type { MenuData, MenuGroup, MenuItem } from './menu-data';
import { pageObject } from './page';

/** Attributes for links in the drop-down menu. Users reach these links with the arrow keys, not with the Tab key. */
const inMenu = { role: 'menuitem', tabindex: '-1' };

/** Builds the menu's elements from the site's lists of items. Names, texts and counts are inserted as text, never as
 *  HTML. */
export class CustomMenuBuilder {
  constructor(private readonly data: MenuData) {}

  headerMenu(): HTMLElement {
    return element('div', { class: 'header-right' }, ...this.buildGroup('headerMenuItems'));
  }

  tabStripMenu(): HTMLElement {
    return element('nav', { class: 'custom-tabstrip' }, ...this.buildGroup('tabStripItems'));
  }

  /**
   * A group that the data lacks gives no nodes, so its container is built empty.
   */
  buildGroup(group: MenuGroup): Node[] {
    return (this.data.componentsBuildData[group] ?? []).map((item) => this.buildComponent(item, group));
  }

  buildComponent(item: MenuItem, group: MenuGroup): Node {
    switch (item.menuItemType) {
      case 'dropdown':
        // This builds `profileDropdownItems` through the same switch, so that group must not
        // contain a `dropdown` item itself, or the calls would never end.
        return this.#profileDropdown();
      case 'greeting':
        return this.#greeting();
      case 'dropdownLogout':
        return this.#logout();
      case 'divider':
        return element('div', { class: 'dropdown-divider', role: 'separator' });
      case 'html':
        return markup(item.rawHtml);
      // A plain link has no `menuItemType` and ends up here, as does a kind that isn't listed
      // above.
      default:
        return this.#link(item, group);
    }
  }

  #link(item: MenuItem, group: MenuGroup): HTMLElement {
    const isInMenu = group === 'profileDropdownItems';
    const { elementClass = '', ordavioPage, dataPage, vemoraSection: section, labelKey } = item;
    // `element` skips attributes that are undefined or empty, so optional fields are passed
    // unchecked. `data-page` and `data-section` are what `updateActiveClasses` compares with the
    // current page or section.
    const link = element(
      'a',
      {
        id: item.elementId,
        class: `menu-link ${isInMenu ? 'dropdown-item' : ''} ${elementClass}`,
        href: itemAddress(item, this.data),
        target: item.urlTarget,
        'data-page': ordavioPage === undefined ? undefined : dataPage,
        'data-section': section,
        'aria-label': labelKey && this.data.locals[labelKey],
        ...(isInMenu && inMenu),
      },
      ...this.#content(item),
    );
    // This listener runs before the one that `attachDropdown` puts on the surrounding menu. If
    // `openSection` prevents the default action, the menu sees that and closes.
    if (section) link.addEventListener('click', (event) => openSection(section, event, this.data));
    // `href` reads as an empty string when `itemAddress` found no address. The link is returned at
    // once and gets its address later.
    if (!link.href) this.#addPartnerAddress(link, item);
    return link;
  }

  /** Sets the address of a link to a partner's page. Only the application knows this address, so this function waits
   *  until the application has started. */
  async #addPartnerAddress(link: HTMLAnchorElement, item: MenuItem): Promise<void> {
    const name = partnerPage(item);
    if (name === undefined) return;
    const helper = await pageObject('$ordavioHelper');
    link.href = helper.getRedirectUrl(name, this.data.calendarCountry);
  }

  #content({ icon, iconContent, text, textKey, specialType }: MenuItem): HTMLElement[] {
    // An empty `text` still wins over `textKey`, and the item then has no text element.
    const words = text ?? (textKey && this.data.locals[textKey]);
    const parts: HTMLElement[] = [];
    if (icon || iconContent) parts.push(element('span', { class: `menu-icon ${icon ?? ''}` }, iconContent));
    if (words) parts.push(element('span', { class: 'menu-text' }, words));
    if (specialType) parts.push(this.#countLabel(specialType));
    return parts;
  }

  #countLabel(key: string): HTMLElement {
    // The lookup sees only elements already on the page. `loadMenu` places the header before it
    // builds the tab strip, so a count shown in both keeps its id in the header.
    const id = this.data.countLabelsIds[key];
    // Two menus of the page may show the same count, but only one of the elements can have the id.
    const isTaken = id !== undefined && document.getElementById(id) !== null;
    // `refreshCounts` also finds labels by `data-count`, so a label without an id is still
    // updated.
    const label = element('span', { id: isTaken ? undefined : id, class: 'badge', 'data-count': key });
    showCount(label, countOf(this.data, key));
    return label;
  }

  #greeting(): HTMLElement {
    const { locals, firstName } = this.data;
    // With "Hello" as the text, the name "Martha" gives "Hello, Martha!" and an empty name gives
    // "Hello!".
    return element('h2', { id: 'tabstrip-greeting' }, `${locals.hello}${firstName && `, ${firstName}`}!`);
  }

  /**
   * The initials element is created even when there are no initials, because `updateName` fills it
   * later and switches the `anonymousIcon` class to match.
   */
  #profileDropdown(): HTMLElement {
    const { profileDropdownButtonId: buttonId, locals, initials, anonymousIcon } = this.data;
    const button = element(
      'button',
      {
        id: buttonId,
        class: 'menu-link btn btn-outline-light header-button',
        type: 'button',
        'aria-haspopup': 'true',
        'aria-expanded': 'false',
      },
      element('span', { class: 'menu-label' }, locals.customMenuAccount),
      element(
        'span',
        { class: `user-thumb ${initials ? '' : anonymousIcon}` },
        this.#countLabel('profileDropdown'),
        element('span', { class: 'user-initials' }, initials),
      ),
    );
    const menu = element(
      'div',
      { class: 'dropdown-menu dropdown-menu-right', role: 'menu', 'aria-labelledby': buttonId },
      ...this.buildGroup('profileDropdownItems'),
    );
    const dropdown = element('div', { id: 'profile-dropdown', class: 'dropdown user-menu' }, button, menu);
    attachDropdown(dropdown, button, menu);
    return dropdown;
  }

  #logout(): HTMLElement {
    const link = element(
      'a',
      { id: 'profile-dropdown-logout', class: 'menu-link dropdown-item', href: '/logout', ...inMenu },
      element('span', { class: 'menu-text' }, this.data.locals.logout),
    );
    // `href` is the fallback: the browser follows it unless `logOut` signs the user out through
    // the application or the form and prevents the default action.
    link.addEventListener('click', (event) => logOut(event, this.data));
    return link;
  }
}

/**
 * Parses the site's markup into a fragment, which may hold several top-level nodes. Without markup
 * the fragment is empty.
 */
function markup(html = ''): DocumentFragment {
  const template = document.createElement('template');
  template.innerHTML = html;
  return template.content;
}
