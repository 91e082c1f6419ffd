type Method = (...args: never[]) => unknown;
type Methods = Record<string, Method | undefined>;

/** Gives functions of a service to `page`, where scripts of editions may put their own in their place: the application
 *  then calls those, however they were written there. Whoever took ours before can still call it. */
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
