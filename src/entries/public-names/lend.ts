type Method = (...args: never[]) => unknown;

/** Functions of a service as functions of the page. The service's own is looked up at each call: an edition may have
 *  replaced it. */
export const lend = <Name extends string>(service: Record<Name, Method>, ...names: Name[]): Record<string, Method> =>
  Object.fromEntries(names.map((name) => [name, (...args: never[]) => service[name](...args)]));
