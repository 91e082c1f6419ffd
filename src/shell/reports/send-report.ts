/** Also from a page that is just leaving. A lost report is not worth another one. */
export function sendReport(address: string, report: object): void {
  fetch(address, {
    method: 'POST',
    keepalive: true,
    headers: { 'Content-Type': 'application/json; charset=utf-8' },
    body: JSON.stringify(report),
  }).catch(() => undefined);
}
