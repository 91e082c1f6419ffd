type Method = (...args: never[]) => unknown;
type Methods = Record<string, Method | undefined>;

/** Publishes functions of a service on `page`. If a clinic's script replaces one of them, the application calls the
 *  replacement. The original still works for scripts that have stored it before. */
export function share<Name extends string>(page: object, service: Record<Name, Method>, ...names: Name[]): void {
  const shared = page as Methods;
  for (const name of names) {
    const own = service[name].bind(service) as Method;
    shared[name] = own;
    service[name] = (...args) => {
      const current = shared[name];
      return (typeof current === 'function' ? current : own)(...args);
    };
  }
}
