/** What the site's header menu offers the application, on pages whose site loads that menu. */
export interface HeaderMenu {
  /** Shows a new number of unread items. */
  updateUnreadTags(counts: { count: number }, key: string): void;
  updateName(firstName: string, lastName: string): void;
  /** Marks the item of the current section again. */
  updateActiveClasses(): void;
}

/** The menu is a script of the site and comes when it comes, so ask each time. */
export const headerMenu = (): HeaderMenu | undefined =>
  (globalThis as { customMenuModule?: HeaderMenu }).customMenuModule;
