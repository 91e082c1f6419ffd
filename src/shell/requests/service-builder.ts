import { addOtherNames } from '../helpers/add-names';
import type { ShellServices } from '../services';
import { sendOperation } from './create-rest-services';
import type { Address } from './operations';
import { publicRequests } from './public-requests';
import type { RequestOptions } from './requests';
import { allServices, isSecured, restRequest, type ServiceInfo, type Verb, verbs } from './rest-operation';

type Callback = (value: unknown) => void;
type Proxy = Record<string, unknown> & { serviceInfo: string | ServiceInfo };

/** Builds `vemo.server`, with which clinics' scripts and care protocols read and save records. The scripts expect
 *  errors as texts. */
export class ServiceBuilder {
  readonly server: Record<string, unknown> = {};
  readonly #infos = new Map<string, ServiceInfo>();

  constructor(private readonly services: Pick<ShellServices, 'requests' | 'user'>) {
    // Clinics' scripts call these functions on the builder as well as on `vemo.server`.
    Object.assign(this, publicRequests(services));
    addOtherNames(this, { needsPrivateKey: 'setServiceSecuriy' });
  }

  buildServices(declarations: (string | ServiceInfo)[], level = 0): void {
    for (const { declaration, info, level: own } of allServices(declarations, level)) {
      const proxy: Proxy = { serviceInfo: declaration };
      this.#infos.set(info.name, info);
      this.server[info.name] = proxy;
      this.attachServiceActions(proxy, info.name, own);
    }
    Object.assign(this.server, publicRequests(this.services));
  }

  attachServiceActions(proxy: Proxy, name: string, level: number): void {
    for (const [operation, { method, pattern }] of Object.entries(verbs))
      proxy[operation] = this.createServiceMethodProxy(name, level, method, pattern);
  }

  createServiceMethodProxy(name: string, level: number, method: Verb['method'], pattern: string) {
    return (...values: unknown[]) => this.executeServiceMethod(name, level, method, pattern, values);
  }

  needsPrivateKey(name: string, method: Verb['method']): boolean {
    return isSecured(this.#infos.get(name) ?? { name }, method);
  }

  executeServiceMethod(name: string, level: number, method: Verb['method'], pattern: string, values: unknown[]) {
    const { requests } = this.services;
    const count = values.findLastIndex((value) => typeof value !== 'function') + 1;
    const { path, options } = restRequest(
      this.#infos.get(name) ?? { name },
      level,
      { method, pattern },
      values.slice(0, count),
    );
    options.addPrivateKey = this.needsPrivateKey(name, method);
    const callbacks = values.slice(count) as Callback[];
    return this.executeOperation({ ...options, url: requests.apiUrl(path) }, options.body, ...callbacks);
  }

  executeOperation(
    { url, ...options }: RequestOptions & { url: Address },
    body?: unknown,
    onSuccess?: Callback,
    onFailure?: Callback,
  ): Promise<unknown> {
    const reply = sendOperation(this.services.requests, url, { ...options, body }).then(
      (value) => {
        onSuccess?.(value);
        return value;
      },
      (error) => {
        onFailure?.(String(error));
        throw String(error);
      },
    );
    // Callers that pass callbacks ignore the promise. Without this handler, each failed request would therefore be
    // reported as an unhandled rejection, although the error callback has already received the error.
    reply.catch((error) => {
      // A failed request rejects with a text. Any other error is a mistake in one of the caller's callbacks. It is
      // thrown again, so that it becomes an unhandled rejection, which the application's error hooks report.
      if (typeof error !== 'string') throw error;
    });
    return reply;
  }
}
