import { config } from '../../config';
import { sendAnalyticsEvent } from '../../platform/page-analytics';
import type { PrivateKeyStore } from '../../platform/private-key/private-key-store';
import type { ShellServices } from '../services';
import { describe, withoutSecrets } from './error-text';
import { sendReport } from './send-report';

const SYSTEMS = { ios: 'iOS', android: 'Android' };

/** Reports errors and events to the server and to the page analytics. Never throws, and never sends a secret. */
export class Reports {
  /** Element that the user has pressed last. Its place on the page helps to find the cause of an error. */
  lastPressed?: Element;

  constructor(
    private readonly services: Pick<ShellServices, 'moduleService' | 'nativeShell' | 'page' | 'site' | 'user'>,
    private readonly keys: Pick<PrivateKeyStore, 'held' | 'whenOpen'>,
  ) {}

  trackError(error: unknown): void {
    const { site, user } = this.services;
    const text = describe(error);
    const message = this.#message(text);
    const { id: userId } = user;
    // Waits until the private keys can be read, because they have to be removed from the text.
    this.keys.whenOpen(() => {
      const { held } = this.keys;
      console.error(withoutSecrets(text, held));
      const report = { errorMessage: withoutSecrets(message, held), userId, page: 'home' };
      sendReport(`${site.root}/trackClientError`, report);
    });
  }

  trackEvent(category: string, action = '', label?: string, value?: unknown): void {
    const { currentModuleName } = this.services.moduleService;
    sendAnalyticsEvent(category || currentModuleName || 'no-module', action.replaceAll('#', ''), label, value);
  }

  trackClientEvent(category: string, action: string, label?: string, value?: unknown): void {
    sendReport(`${this.services.site.root}/trackClientEvent`, { category, action, label, value });
  }

  /** Returns the present time and the user's id, for the beginning of a logged text. */
  getTrackDetails(): string {
    return `${new Date().toISOString()}(${this.services.user.id})`;
  }

  #message(text: string): string {
    const { nativeShell, page, user } = this.services;
    const { browser, majorVersion, system } = nativeShell.device;
    const version = config.vemoraBuildVersion && `${config.vemoraBuildVersion} | `;
    return [
      `${version}${new Date().toISOString()} | ${user.id}`,
      text,
      `Browser: ${system ? `${browser} (${SYSTEMS[system]} ${majorVersion})` : 'N/A'} (${navigator.userAgent})`,
      `Last parent id: ${this.lastPressed?.closest('[id]')?.id || 'N/A'}`,
      `View: ${page.hash()}`,
    ].join(' - ');
  }
}
