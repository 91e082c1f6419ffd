import type { ShellServices } from '../../services';
import { parseJson } from '../../storage/stored-value';
import type { Channel } from '../channel';
import type { PushPayload } from '../payloads';

const RETRY_DELAY = 1000;

/** Brings events to an open page. Never more than one stream: two would bring everything twice. */
export class EventStream implements Channel {
  #source?: EventSource;
  #retry?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly services: Pick<ShellServices, 'page' | 'pageLife' | 'reports' | 'site'>,
    private readonly receive: (payload: PushPayload) => void,
  ) {}

  isOffered(): boolean {
    return 'EventSource' in globalThis && !this.services.page.isNativeShell;
  }

  get source(): EventSource | undefined {
    return this.#source;
  }

  /** It is open, or will be as soon as the service can be reached. */
  get isConnected(): boolean {
    return this.#source !== undefined || this.#retry !== undefined;
  }

  connect(): void {
    this.disconnect();
    const source = new EventSource(`${this.services.site.root}/sse?isNativeApp=${this.services.page.isNativeShell}`);
    source.onopen = () => {
      this.#log('open');
      this.services.pageLife.onConnected();
    };
    source.onmessage = ({ data }) => this.#read(data);
    source.onerror = () => {
      this.#log('lost');
      this.services.pageLife.onConnectionLost();
      this.disconnect();
      this.#retry = setTimeout(() => this.connect(), RETRY_DELAY);
    };
    this.#source = source;
  }

  disconnect(): void {
    clearTimeout(this.#retry);
    this.#retry = undefined;
    this.#source?.close();
    this.#source = undefined;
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
