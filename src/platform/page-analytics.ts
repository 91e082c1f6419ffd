/** Queue function of the page-analytics script. Deployments without analytics have none. */
type AnalyticsQueue = (command: 'create' | 'set' | 'send', ...values: unknown[]) => void;

const queue = (): AnalyticsQueue | undefined => (globalThis as { ga?: AnalyticsQueue }).ga;

export function sendAnalyticsEvent(category: string, action: string, label?: string, value?: unknown): void {
  queue()?.('send', 'event', category, action, label, value);
}

/** Starts analytics in the phone's application. */
export function startAnalyticsOnPhone(property: string, clientId: string | undefined): void {
  const ga = queue();
  // The pages are files on the phone, which can't store cookies.
  ga?.('create', property, { storage: 'none', clientId });
  // Turns off the check that addresses begin with "http".
  ga?.('set', 'checkProtocolTask', null);
  ga?.('set', 'anonymizeIp', true);
  ga?.('set', 'forceSSL', true);
}
