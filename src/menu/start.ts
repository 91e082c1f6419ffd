/*
 * Adopts the menu's style sheet, starts loading the header menu and puts three update functions on
 * the page. They all wait for one shared promise, so a call made before the menu is ready takes
 * effect later.
 */
import type { CustomMenu } from './custom-menu';
import { iconStyles } from './icons';
import { loadMenu } from './load-menu';
import styles from './menu.css?inline';
import { page, report } from './page';

const sheet = new CSSStyleSheet();
// At equal specificity, rules in `styles` override those in `iconStyles`, because they come later.
sheet.replaceSync(iconStyles + styles);
document.adoptedStyleSheets.push(sheet);

// If the menu can't be loaded, this promise stays pending, and updates have no effect.
const menu = new Promise<CustomMenu>((resolve) => {
  loadMenu(resolve).catch((error) => report(`The header menu is missing or not complete. ${error}`));
});

page.customMenuModule = {
  updateUnreadTags: async (counts, key) => (await menu).updateUnreadTags(counts, key),
  updateName: async (firstName, lastName) => (await menu).updateName(firstName, lastName),
  updateActiveClasses: async () => (await menu).updateActiveClasses(),
};
