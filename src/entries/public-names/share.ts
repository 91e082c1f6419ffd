type Method = (...args: never[]) => unknown;
type Methods = Record<string, Method | undefined>;

/** Publishes functions of a service. If a script replaces a function, the application calls the replacement. */
export function share<Name extends string>(page: object, service: Record<Name, Method>, ...names: Name[]): void {
  const shared = page as Methods;
  for (const name of names) {
    const own = service[name].bind(service) as Method;
    // Scripts get the original function, `own`. They mustn't get the new function below: it calls `shared[name]`, so it
    // would call itself endlessly.
    shared[name] = own;
    service[name] = (...args) => {
      const current = shared[name];
      return (typeof current === 'function' ? current : own)(...args);
    };
  }
}
