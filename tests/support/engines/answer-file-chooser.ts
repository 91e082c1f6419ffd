/*
 * Swaps the page's `click` on inputs for one that answers a script's call with a file, rebuilt in
 * the page from base64 text.
 */
import type { Tab } from './tab';

interface ChosenFile {
  name: string;
  mimeType: string;
  buffer: Buffer;
}

/** Replies with this file when the page asks for one the next time. */
export const answerFileChooser = (tab: Tab, { name, mimeType, buffer }: ChosenFile): Promise<void> =>
  tab.evaluate(
    ([content, fileName, type]) => {
      const { click } = HTMLInputElement.prototype;
      HTMLInputElement.prototype.click = function () {
        if (this.type !== 'file') return click.call(this);
        // Puts the previous method back before `change` is dispatched, so one replacement answers
        // one request, even if a handler clicks again.
        HTMLInputElement.prototype.click = click;
        const files = new DataTransfer();
        const bytes = Uint8Array.from(atob(content), (letter) => letter.charCodeAt(0));
        files.items.add(new File([bytes], fileName, { type }));
        this.files = files.files;
        this.dispatchEvent(new Event('change', { bubbles: true }));
      };
    },
    [buffer.toString('base64'), name, mimeType] as const,
  );
