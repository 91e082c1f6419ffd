/** Functions of the site's header menu, on pages whose site loads that menu. */
export interface HeaderMenu {
  /** Shows the number of unread items. */
  updateUnreadTags(counts: { count: number }, key: string): void;
  updateName(firstName: string, lastName: string): void;
  /** Marks the item of the current section. */
  updateActiveClasses(): void;
}

/** Returns the menu if its script has been loaded. The site may load it at any time, so call this each time. */
export const headerMenu = (): HeaderMenu | undefined =>
  (globalThis as { customMenuModule?: HeaderMenu }).customMenuModule;
