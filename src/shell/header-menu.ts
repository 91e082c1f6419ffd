/** Functions of the site's header menu, on pages whose site loads that menu. */
export interface HeaderMenu {
  /** Shows the number of unread items. */
  updateUnreadTags(counts: { count: number }, key: string): void;
  updateName(firstName: string, lastName: string): void;
  /** Marks the item of the current section. */
  updateActiveClasses(): void;
}

/** Returns the menu, or undefined if its script hasn't been loaded. The site may load the script at any time, so keep
 *  no reference to the menu. */
export const headerMenu = (): HeaderMenu | undefined =>
  (globalThis as { customMenuModule?: HeaderMenu }).customMenuModule;
