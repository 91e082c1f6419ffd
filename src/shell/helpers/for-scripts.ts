/** A service as scripts call it: some functions in an older form, all others as they are. */
export const forScripts = <Service extends object, Form extends object>(service: Service, form: Form) =>
  // The compiler takes a proxy for the service itself.
  new Proxy(service, {
    get(target, name) {
      const member = Reflect.get(name in form ? form : target, name);
      return typeof member === 'function' ? member.bind(target) : member;
    },
  }) as unknown as Omit<Service, keyof Form> & Form;
