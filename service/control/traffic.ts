/** A request as the service received it. */
export interface ReceivedRequest {
  method: string;
  /** path and query, as sent */
  url: string;
  headers: Record<string, string | string[] | undefined>;
  body: unknown;
}

/** What happens to the next requests whose address contains `path`. */
export interface Disturbance {
  path: string;
  /** any method unless said otherwise */
  method?: string;
  /** how many requests; one unless said otherwise */
  times?: number;
  /** waits so many milliseconds first */
  delay?: number;
  /** answers this status and body in place of the service */
  status?: number;
  body?: string;
  /** ends the connection without an answer */
  drop?: boolean;
  /** lets the service do its work first: only the answer comes too late, is another one or gets lost */
  after?: boolean;
}

const LONGEST = 1000;

/** What came from one patient's pages, and what shall go wrong there. */
export class Traffic {
  received: ReceivedRequest[] = [];
  disturbances: Disturbance[] = [];

  add(request: ReceivedRequest): void {
    this.received.push(request);
    if (this.received.length > LONGEST) this.received.shift();
  }

  /** The disturbance of this request; it counts as used. */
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
