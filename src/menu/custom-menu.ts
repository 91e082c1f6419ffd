import type { HeaderMenu } from '../shell/header-menu';
import { countOf, showCount } from './counts';
import { initialsOf, type MenuData } from './menu-data';
import { page, pageObject, report } from './page';

/** Menu of the page. The application calls it to update the counts, the user's name and the marked section. */
export class CustomMenu implements HeaderMenu {
  readonly #containers: HTMLElement[] = [];

  constructor(private readonly data: MenuData) {}

  /** Puts a part of the menu into its container on the page. */
  place(part: HTMLElement, container: HTMLElement): void {
    container.replaceChildren(part);
    this.#containers.push(container);
  }

  updateUnreadTags({ count }: { count: number }, key: string): void {
    this.data.unreadCounts[key] = count;
    this.refreshCounts();
  }

  refreshCounts(): void {
    for (const [key, id] of Object.entries(this.data.countLabelsIds)) {
      // A count can have several elements: those that the menu has made, with `data-count`, and one with this `id` in
      // the site's own markup.
      const labels = document.querySelectorAll(`[data-count="${key}"], #${CSS.escape(id)}`);
      if (labels.length === 0) report(`Element ${key} not found.`);
      for (const label of labels) showCount(label, countOf(this.data, key));
    }
  }

  updateName(firstName: string, lastName: string): void {
    this.data.firstName = firstName.trim();
    this.data.lastName = lastName.trim();
    this.data.initials = initialsOf(this.data.firstName, this.data.lastName);
    const thumb = document.querySelector(`#${CSS.escape(this.data.profileDropdownButtonId)} .user-thumb`);
    thumb?.classList.toggle(this.data.anonymousIcon, !this.data.initials);
    thumb?.querySelector('.user-initials')?.replaceChildren(this.data.initials);
    this.showGreeting();
  }

  /** Writes the user's name into the greeting that some pages have. */
  showGreeting(): void {
    const { firstName } = this.data;
    document.querySelector('#desktop-menu-greeting-name')?.replaceChildren(firstName && `, ${firstName}`);
    document.querySelector('#desktop-menu-greeting')?.classList.remove('hidden');
  }

  async updateActiveClasses(): Promise<void> {
    // The application calls this function just before it changes the section. So the current section is read
    // asynchronously, when the change is complete.
    const [kind, current] = this.data.isVemora
      ? ['section', (await pageObject('$ss')).currentSection]
      : ['page', page.pageName];
    if (!current) return;
    for (const link of this.#containers.flatMap((container) => [...container.querySelectorAll('a')])) {
      const isCurrent = link.dataset[kind!] === current;
      link.classList.toggle('active', isCurrent);
      if (isCurrent) link.setAttribute('aria-current', 'page');
      else link.removeAttribute('aria-current');
    }
  }
}
