import type { InAppWindow, NavigatorPlugins } from '../../../src/platform/native-shell/plugins';

const LOOK = `margin: auto; width: 270px; box-sizing: border-box; padding: 20px 16px 8px; border: 0; border-radius: 14px;
  background: #f2f2f7; color: #000; font: 15px/1.35 system-ui; text-align: center; white-space: pre-line`;

/** Shows a dialog of the phone. Resolves with the number of the pressed button, from 1, or with 0 if none was
 *  pressed. */
function ask(message: string, title: string, buttons: string[]): Promise<number> {
  const window = document.createElement('dialog');
  window.style.cssText = LOOK;
  window.setAttribute('role', 'alertdialog');
  window.setAttribute('aria-label', title);
  const heading = document.createElement('b');
  heading.textContent = `${title}\n`;
  const choices = buttons.map((label, index) => {
    const choice = document.createElement('button');
    choice.textContent = label;
    choice.style.cssText = 'display: block; width: 100%; margin-top: 8px; padding: 10px; border: 0; font: inherit';
    choice.onclick = () => window.close(String(index + 1));
    return choice;
  });
  window.append(heading, message, ...choices);
  // Added outside the body, so that it stays visible if the page hides its own content.
  document.documentElement.append(window);
  window.showModal();
  return new Promise((resolve) => {
    window.onclose = () => {
      window.remove();
      resolve(Number(window.returnValue));
    };
  });
}

export const notification: NavigatorPlugins['notification'] = {
  alert: (message, closed, title = 'Alert', button = 'OK') => void ask(message, title, [button]).then(closed),
  confirm: (message, answered, title = 'Confirm', buttons = ['OK', 'Cancel']) =>
    void ask(message, title, buttons).then(answered),
};

const STEP = 100;

/** Opens a window over the application. Pages of the service are loaded through this site, because a script can't read
 *  windows of another origin. */
function openInApp(address: string): InAppWindow {
  const { vemoraDomainUrl: service } = globalThis as unknown as { vemoraDomainUrl: string };
  const page = open(address.replace(service, `${location.origin}/in-app-browser`), '_blank');
  const handlers: Record<string, (event: { url?: string }) => void> = {};
  let shown = '';
  const timer = setInterval(() => {
    if (page && !page.closed) {
      const isLoaded = page.document.readyState === 'complete' && page.location.href !== 'about:blank';
      const { href } = page.location;
      const url = address.startsWith(service) ? href.replace(location.origin, service) : href;
      if (!isLoaded || url === shown) return;
      shown = url;
      handlers.loadstart?.({ url });
      handlers.loadstop?.({ url });
      return;
    }
    clearInterval(timer);
    handlers.exit?.({});
  }, STEP);
  return {
    addEventListener(event, handler) {
      handlers[event] = handler;
    },
    // Runs the script from here, because the policy of the opened page would refuse it.
    executeScript: ({ code }) => new Function('page', `with (page) { ${code} }`)(page),
    close: () => page?.close(),
  };
}

export const inAppBrowser = {
  open(address: string, target: string): InAppWindow {
    if (target !== '_system') return openInApp(address);
    const page = open(address, '_blank');
    if (page) page.opener = null;
    return { addEventListener() {}, executeScript() {}, close() {} };
  },
};
