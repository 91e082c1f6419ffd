/** A service as scripts call it: some functions in an older form, all others as they are. What a script puts in place of
 *  one counts from then on. */
export const forScripts = <Service extends object, Form extends object>(service: Service, form: Form) => {
  const ownerOf = (target: object, name: PropertyKey) => (name in form ? form : target);
  // The compiler takes a proxy for the service itself.
  return new Proxy(service, {
    get(target, name) {
      const member = Reflect.get(ownerOf(target, name), name);
      return typeof member === 'function' ? member.bind(target) : member;
    },
    has: (target, name) => name in form || name in target,
    set: (target, name, value) => Reflect.set(ownerOf(target, name), name, value),
  }) as unknown as Omit<Service, keyof Form> & Form;
};
