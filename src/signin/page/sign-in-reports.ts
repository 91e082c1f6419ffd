import { config } from '../../config';
import { sendAnalyticsEvent } from '../../platform/page-analytics';
import { readCookie } from '../../shell/helpers/cookies';
import { describe, withoutSecrets } from '../../shell/reports/error-text';
import { sendReport } from '../../shell/reports/send-report';
import type { SignInServices } from '../services';

type Needs = Pick<SignInServices, 'server' | 'privateKeys' | 'identity' | 'visitor'>;

/** Reports errors and events to the service and the page analytics. Never throws, and never sends secrets. */
export class SignInReports {
  constructor(private readonly services: Needs) {}

  trackError(error: unknown): void {
    const text = withoutSecrets(describe(error), this.#secrets());
    console.error(text);
    const version = config.vemoraBuildVersion && `${config.vemoraBuildVersion} | `;
    const errorMessage = [
      `${version}${new Date().toISOString()} | `,
      text,
      `Browser: ${navigator.userAgent}`,
      `View: ${location.hash}`,
    ].join(' - ');
    sendReport(`${this.services.server.url}/trackClientError`, { errorMessage, page: 'login' });
  }

  /** Reports an error together with data that helps to explain it, such as the provider and the user's id. */
  trackLoginError(error: unknown): void {
    const { identity, privateKeys, visitor } = this.services;
    const { code, stack = new Error().stack } = (error ?? {}) as { code?: string; stack?: string };
    const { id, userPublicKey, isNewUser, loginInfo } = visitor.loggedVemoData ?? {};
    // Of the personal data, reports only what can explain an error.
    const known = { provider: loginInfo?.provider, anonymousUpdated: loginInfo?.anonymousUpdated };
    const { privateKey: _, ...keyRecord } = privateKeys.read() ?? {};
    const parts = {
      'LOGIN ERROR': error,
      Code: code,
      Stack: stack,
      View: location.hash,
      // Reports only whether the cookie exists. Its value contains a code that may still open an account.
      EmailCookie: readCookie('appRequest-email-verified') && 'set',
      AmazonIdentityId: identity.id,
      'Vemo data': id === undefined ? '' : JSON.stringify({ id, userPublicKey, isNewUser, loginInfo: known }),
      securityKey: JSON.stringify(keyRecord),
    };
    const text = Object.entries(parts).map(([name, value]) => `${name}: ${value ?? ''}`);
    this.trackError(text.join('; '));
  }

  trackLoginEvent(category: string, action = '', label?: string, value?: unknown): void {
    sendAnalyticsEvent(category || 'login', action.replaceAll('#', ''), label, value);
  }

  /** Returns secrets that must be removed from reports: errors of third-party code can quote what was typed or sent. */
  #secrets(): string[] {
    const { privateKeys, visitor } = this.services;
    return [...privateKeys.held, visitor.password, visitor.code];
  }
}
