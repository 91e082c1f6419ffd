/** Sends a report, even from a page that is being closed. Errors are ignored, because reporting them would fail,
 *  too. */
export function sendReport(address: string, report: object): void {
  fetch(address, {
    method: 'POST',
    keepalive: true,
    headers: { 'Content-Type': 'application/json; charset=utf-8' },
    body: JSON.stringify(report),
  }).catch(() => undefined);
}
