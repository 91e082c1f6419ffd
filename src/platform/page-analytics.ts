/** Queue function of the page-analytics script. Deployments without analytics have none. */
type AnalyticsQueue = (command: 'create' | 'set' | 'send', ...values: unknown[]) => void;

const queue = (): AnalyticsQueue | undefined => (globalThis as { ga?: AnalyticsQueue }).ga;

export function sendAnalyticsEvent(category: string, action: string, label?: string, value?: unknown): void {
  queue()?.('send', 'event', category, action, label, value);
}

/** Starts analytics in the phone's application. The application's pages are files on the phone, so analytics can't use
 *  cookies there, and has to accept addresses that don't begin with "http". */
export function startAnalyticsOnPhone(property: string, clientId: string | undefined): void {
  const ga = queue();
  ga?.('create', property, { storage: 'none', clientId });
  ga?.('set', 'checkProtocolTask', null);
  ga?.('set', 'anonymizeIp', true);
  ga?.('set', 'forceSSL', true);
}
