/** Returns a proxy of `service` for clinics' scripts. `form` contains the members that only scripts use, and those that
 *  have other parameters or another result for scripts than for the application. Scripts get these members from `form`,
 *  and all others from `service`. */
export const forScripts = <Service extends object, Form extends object>(service: Service, form: Form) => {
  const ownerOf = (target: object, name: PropertyKey) => (name in form ? form : target);
  // The cast is needed because TypeScript gives a proxy the type of its target.
  return new Proxy(service, {
    get(target, name) {
      const member = Reflect.get(ownerOf(target, name), name);
      return typeof member === 'function' ? member.bind(target) : member;
    },
    has: (target, name) => name in form || name in target,
    set: (target, name, value) => Reflect.set(ownerOf(target, name), name, value),
  }) as unknown as Omit<Service, keyof Form> & Form;
};
