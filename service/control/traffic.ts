/** Request as the service received it. */
export interface ReceivedRequest {
  method: string;
  /** path and query, as sent */
  url: string;
  headers: Record<string, string | string[] | undefined>;
  body: unknown;
}

/** Disturbance of the next requests whose address contains `path`. */
export interface Disturbance {
  path: string;
  /** method of these requests, by default any */
  method?: string;
  /** number of requests to disturb, by default one */
  times?: number;
  /** delay in milliseconds */
  delay?: number;
  /** status and body of a reply that replaces the service's own */
  status?: number;
  body?: string;
  /** The connection closes without a valid reply. */
  drop?: boolean;
  /** The service handles the request first. Only its reply is delayed, replaced or lost. */
  after?: boolean;
}

const LONGEST = 1000;

/** Requests that a patient's pages have sent, and disturbances that a test wants for the next ones. */
export class Traffic {
  received: ReceivedRequest[] = [];
  disturbances: Disturbance[] = [];

  add(request: ReceivedRequest): void {
    this.received.push(request);
    if (this.received.length > LONGEST) this.received.shift();
  }

  /** Returns the disturbance for a request, if there is one, and counts it as used. */
  take(method: string, url: string): Disturbance | undefined {
    const index = this.disturbances.findIndex(
      (entry) => url.includes(entry.path) && (entry.method ?? method) === method,
    );
    const found = this.disturbances[index];
    if (!found) return;
    found.times = (found.times ?? 1) - 1;
    if (found.times < 1) this.disturbances.splice(index, 1);
    return found;
  }
}
