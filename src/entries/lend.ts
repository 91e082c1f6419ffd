type Functions = Record<string, (...args: never[]) => unknown>;

/** Functions of a service as functions of the page. The service's own is looked up at each call: an edition may have
 *  replaced it. */
export function lend<Service extends object>(service: Service, ...names: (keyof Service & string)[]): Functions {
  const functions = service as unknown as Functions;
  return Object.fromEntries(names.map((name) => [name, (...args: never[]) => functions[name]!(...args)]));
}
