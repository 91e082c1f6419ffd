/** Queue function of the page-analytics script. Deployments without analytics have none. */
type AnalyticsQueue = (command: 'send', type: 'event', ...event: unknown[]) => void;

export function sendAnalyticsEvent(category: string, action: string, label?: string, value?: unknown): void {
  const { ga } = globalThis as { ga?: AnalyticsQueue };
  ga?.('send', 'event', category, action, label, value);
}
