import { Backoff } from '../../helpers/backoff';
import type { ShellServices } from '../../services';
import { parseJson } from '../../storage/stored-value';
import type { Channel } from '../channel';
import type { PushPayload } from '../payloads';

/** Milliseconds after which a stream counts as stable. If it ends earlier, something blocks it, such as a company's
 *  proxy. */
const STEADY = 10_000;
/** milliseconds after which the page requests its data again while no event stream is open */
const SILENCE = 60_000;

/** Event stream from the service to an open page (server-sent events). There is never more than one, because two would
 *  bring each event twice. */
export class EventStream implements Channel {
  #source?: EventSource;
  #asking?: ReturnType<typeof setInterval>;
  readonly #pause = new Backoff();

  constructor(
    private readonly services: Pick<ShellServices, 'appState' | 'page' | 'pageLife' | 'reports' | 'site'>,
    private readonly receive: (payload: PushPayload) => void,
  ) {}

  isOffered(): boolean {
    return 'EventSource' in globalThis && !this.services.page.isNativeShell;
  }

  /** the stream that is open or being opened; undefined during a pause between two attempts */
  get source(): EventSource | undefined {
    return this.#source;
  }

  connect(): void {
    const { page, pageLife, site } = this.services;
    this.#close();
    this.#asking ??= setInterval(() => this.#ask(), SILENCE);
    const source = new EventSource(`${site.root}/sse?isNativeApp=${page.isNativeShell}`);
    let openedAt = Number.NEGATIVE_INFINITY;
    source.onopen = () => {
      openedAt = performance.now();
      this.#stopAsking();
      this.#log('open');
      void pageLife.onConnected();
    };
    source.onmessage = ({ data }) => this.#read(data);
    source.onerror = () => {
      this.#log('lost');
      pageLife.onConnectionLost();
      // If the stream was neither refused nor ended early, only the connection was lost. It may be back soon, so the
      // first pause is short.
      const isRefused = source.readyState === source.CLOSED || performance.now() - openedAt < STEADY;
      this.#close();
      if (!isRefused) this.#pause.reset();
      void this.#pause.wait().then(() => this.connect());
    };
    this.#source = source;
  }

  disconnect(): void {
    this.#stopAsking();
    this.#close();
    this.#pause.reset();
  }

  #close(): void {
    this.#pause.stop();
    this.#source?.close();
    this.#source = undefined;
  }

  /** Tells the features that notifications may be missing, so that they request their data from the service themselves.
   *  This is repeated until the stream opens, because a proxy may hold the stream back without an error. */
  #ask(): void {
    const { appState, pageLife } = this.services;
    pageLife.onConnectionLost();
    appState.trigger('unheard', {});
  }

  #stopAsking(): void {
    clearInterval(this.#asking);
    this.#asking = undefined;
  }

  #read(data: string): void {
    const payload = parseJson<PushPayload>(data);
    if (payload) this.receive(payload);
    else this.services.reports.trackError('The event stream sent something that is no notification.');
  }

  #log(state: string): void {
    console.log(`${this.services.reports.getTrackDetails()} event stream ${state}`);
  }
}
