/** Runs in the page. Simulates a browser that translates the page: it replaces all text nodes, also those that are
 *  added later. Returns a function that ends this. */
export function translatePage(): () => void {
  const translate = () => {
    const walker = document.createTreeWalker(document, NodeFilter.SHOW_TEXT);
    const texts: Text[] = [];
    while (walker.nextNode()) texts.push(walker.currentNode as Text);
    for (const text of texts) {
      if (!text.data.trim() || text.parentElement?.closest('font, script, style, [translate=no]')) continue;
      const font = document.createElement('font');
      font.textContent = text.data.replace(/\S(?=\s*$)/, '$&°');
      text.replaceWith(font);
    }
  };
  translate();
  const changes = new MutationObserver(translate);
  changes.observe(document, { characterData: true, childList: true, subtree: true });
  return () => changes.disconnect();
}
