/** Members of a service as members of another object, for scripts. What a script puts in their place counts for the whole
 *  page: the application calls the same service. */
export function shareMembers<Service extends object>(
  owner: object,
  service: Service,
  ...names: (keyof Service & string)[]
): void {
  for (const name of names)
    Object.defineProperty(owner, name, {
      configurable: true,
      enumerable: true,
      get() {
        const member = service[name];
        return typeof member === 'function' ? member.bind(service) : member;
      },
      set: (member) => void Reflect.set(service, name, member),
    });
}
