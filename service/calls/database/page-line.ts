import type { WebSocket } from 'ws';
import type { Database } from './database';
import { stepsOf } from './value-tree';

interface Request {
  /** number of the request, repeated in its reply */
  r: number;
  /** name of the operation */
  a: string;
  /** path, data, number of the query */
  b: { p: string; d?: unknown; t?: number };
}

type Reply = unknown;

/** A page's WebSocket connection to the database. It speaks the protocol of the database's client library. */
export class PageLine {
  readonly #watched = new Map<string, () => void>();
  /** values that the database must write when the page's connection closes, by their path */
  readonly #farewell = new Map<string, unknown>();
  /** number of parts of a long message that are still to come */
  #missing = 0;
  #parts: string[] = [];

  constructor(
    private readonly socket: WebSocket,
    private readonly database: Database,
    host: string,
  ) {
    this.#send('c', { t: 'h', d: { ts: Date.now(), v: '5', h: host, s: String(Math.random()) } });
    socket.on('message', (text) => this.#hear(String(text)));
    socket.on('close', () => this.#end());
    socket.on('error', () => socket.terminate());
  }

  #hear(text: string): void {
    if (this.#missing) {
      this.#parts.push(text);
      if (--this.#missing === 0) this.#take(this.#parts.splice(0).join(''));
    } else if (/^\d+$/.test(text))
      // A text that is only a number says in how many parts the next message arrives. The page also sends "0", which no
      // parts follow, to keep the connection alive.
      this.#missing = Number(text);
    else this.#take(text);
  }

  #take(text: string): void {
    const { t, d } = JSON.parse(text) as { t: string; d: Request };
    if (t !== 'd') return;
    this.#send('d', { r: d.r, b: { s: 'ok', d: this.#answer(d) } });
  }

  #answer({ a, b }: Request): Reply {
    const requests: Record<string, () => Reply> = {
      q: () => this.#watch(b.p, b.t),
      n: () => this.#forget(b.p),
      g: () => this.database.get(b.p),
      p: () => this.database.set(b.p, b.d),
      m: () => {
        for (const [key, value] of Object.entries(b.d as object)) this.database.set(`${b.p}/${key}`, value);
      },
      o: () => void this.#farewell.set(b.p, b.d),
      oc: () => void this.#farewell.delete(b.p),
    };
    return (Object.hasOwn(requests, a) && requests[a]!()) || '';
  }

  #watch(path: string, t?: number): Reply {
    const tell = (steps: string[], value: unknown) =>
      this.#send('d', { a: 'd', b: { p: steps.join('/'), d: value, ...(t && { t }) } });
    this.#forget(path);
    tell(stepsOf(path), this.database.get(path));
    this.#watched.set(path, this.database.watch(path, tell));
    return {};
  }

  #forget(path: string): void {
    this.#watched.get(path)?.();
    this.#watched.delete(path);
  }

  #end(): void {
    for (const path of [...this.#watched.keys()]) this.#forget(path);
    for (const [path, value] of this.#farewell) this.database.set(path, value);
  }

  #send(t: 'c' | 'd', d: object): void {
    if (this.socket.readyState === this.socket.OPEN) this.socket.send(JSON.stringify({ t, d }));
  }
}
